import { createHmac, timingSafeEqual } from 'node:crypto'

/** Signed texts: id tokens, refresh tokens and the codes in mailed links. */
export class Tokens {
  constructor(private readonly secret: string) {}

  sign(claims: object): string {
    const content = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`
    return `${content}.${this.signature(content)}`
  }

  /** The claims of a token that `sign` has made, even if it has expired. */
  read<Claims>(token: string): Claims | undefined {
    const at = token.lastIndexOf('.')
    const expected = Buffer.from(this.signature(token.slice(0, at)))
    const given = Buffer.from(token.slice(at + 1))
    if (at < 0 || given.length !== expected.length || !timingSafeEqual(given, expected)) return undefined
    return readClaims(token)
  }

  private signature(content: string) {
    return createHmac('sha256', this.secret).update(content).digest('base64url')
  }
}

/** The claims of any token, unchecked. */
export function readClaims<Claims>(token: string): Claims | undefined {
  try {
    return JSON.parse(Buffer.from(token.split('.')[1] ?? '', 'base64url').toString())
  } catch {
    return undefined
  }
}

const encode = (claims: object) => Buffer.from(JSON.stringify(claims)).toString('base64url')
