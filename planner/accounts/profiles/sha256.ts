/** The SHA-256 digest of a text, in hexadecimal digits. */
export async function sha256(text: string): Promise<string> {
  const bytes = new TextEncoder().encode(text)
  try {
    return hexOf(new Uint8Array(await crypto.subtle.digest('SHA-256', bytes)))
  } catch {
    // Browsers have no `crypto.subtle` on pages over plain http, such as on a phone in the local network.
    return hexOf(digestOf(bytes))
  }
}

/** The same without the browser's help (FIPS 180-4). */
function digestOf(bytes: Uint8Array): Uint8Array {
  const message = padded(bytes)
  let state = SQUARE_ROOTS
  for (let at = 0; at < message.byteLength; at += 64)
    state = afterBlock(state, new DataView(message.buffer, at, 64))
  const digest = new DataView(new ArrayBuffer(32))
  state.forEach((word, i) => {
    digest.setUint32(i * 4, word)
  })
  return new Uint8Array(digest.buffer)
}

type Eight = [number, number, number, number, number, number, number, number]

/** The message, a set bit, and zeros up to whole blocks of 64 bytes; the last 8 bytes are its length in bits. */
function padded(bytes: Uint8Array): Uint8Array {
  const message = new Uint8Array(Math.ceil((bytes.length + 9) / 64) * 64)
  message.set(bytes)
  message[bytes.length] = 0x80
  new DataView(message.buffer).setUint32(message.length - 4, bytes.length * 8)
  return message
}

function afterBlock(state: Eight, block: DataView): Eight {
  const words = new Uint32Array(64)
  for (let i = 0; i < 64; i++) {
    if (i < 16) {
      words[i] = block.getUint32(i * 4)
      continue
    }
    const [early, late] = [words[i - 15]!, words[i - 2]!]
    const mixedEarly = rotated(early, 7) ^ rotated(early, 18) ^ (early >>> 3)
    const mixedLate = rotated(late, 17) ^ rotated(late, 19) ^ (late >>> 10)
    words[i] = words[i - 16]! + mixedEarly + words[i - 7]! + mixedLate
  }
  let [a, b, c, d, e, f, g, h] = state
  for (let i = 0; i < 64; i++) {
    const choice = (e & f) ^ (~e & g)
    const majority = (a & b) ^ (a & c) ^ (b & c)
    const one = h + (rotated(e, 6) ^ rotated(e, 11) ^ rotated(e, 25)) + choice + CUBE_ROOTS[i]! + words[i]!
    const two = (rotated(a, 2) ^ rotated(a, 13) ^ rotated(a, 22)) + majority
    ;[a, b, c, d, e, f, g, h] = [(one + two) | 0, a, b, c, (d + one) | 0, e, f, g]
  }
  return [a, b, c, d, e, f, g, h].map((word, i) => (word + state[i]!) | 0) as Eight
}

function rotated(word: number, by: number): number {
  return (word >>> by) | (word << (32 - by))
}

function hexOf(bytes: Uint8Array): string {
  return Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('')
}

// The standard's constants: the first 32 bits of the fractions of the square roots of the first 8 primes,
// and of the cube roots of the first 64.
const PRIMES = Array.from({ length: 312 }, (_, n) => n).filter(
  n => n > 1 && !Array.from({ length: n - 2 }, (_, i) => i + 2).some(divisor => n % divisor === 0),
)
const fraction = (root: number) => Math.floor((root % 1) * 2 ** 32)
const SQUARE_ROOTS = PRIMES.slice(0, 8).map(prime => fraction(Math.sqrt(prime))) as Eight
const CUBE_ROOTS = PRIMES.map(prime => fraction(Math.cbrt(prime)))
