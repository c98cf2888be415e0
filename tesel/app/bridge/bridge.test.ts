import { crc32 as nodeCrc32 } from 'node:zlib'
import { beforeEach, expect, test, vi } from 'vitest'
import type { NativeShell } from '../../../common/native.ts'
import { canShareFiles, saveFile, shareFile, shareFiles } from './files.ts'
import { buildStoredZip, crc32 } from './zip.ts'

const shell = vi.hoisted(() => ({ native: undefined as unknown }))
vi.mock('../../../common/native.ts', () => shell)
const saved = vi.hoisted(() => [] as string[])
vi.mock('../../../common/files.ts', () => ({
  downloadFiles: async (files: File[]) => {
    saved.push(...files.map(({ name }) => name))
    return 'download'
  },
  MAX_NATIVE_FILE: 5,
  nativeFile: async (_file: Blob, nombre: string) => ({ nombre }),
}))

const picture = new Blob(['png'], { type: 'image/png' })
const refuse = (name: string) => () => Promise.reject(new DOMException('', name))

beforeEach(() => {
  saved.length = 0
  shell.native = undefined
  vi.stubGlobal('document', {})
  vi.stubGlobal('navigator', {})
  vi.stubGlobal('window', globalThis)
  vi.stubGlobal('top', globalThis)
})

test.each<[string, object, string, string[]]>([
  ['takes it', { canShare: () => true, share: async () => {} }, 'share', []],
  ['is closed', { canShare: () => true, share: refuse('AbortError') }, 'cancel', []],
  ['is refused', { canShare: () => true, share: refuse('NotAllowedError') }, 'noshare', ['a.png']],
  [
    'waits for another press',
    { canShare: () => true, share: refuse('NotAllowedError'), userActivation: { isActive: false } },
    'late',
    [],
  ],
  ['does not take files', { canShare: () => false }, 'noshare', ['a.png']],
  ['does not exist', {}, 'noshare', ['a.png']],
])(
  'a file is saved only if it can’t be shared: the browser’s share sheet %s',
  async (_, sheet, status, files) => {
    vi.stubGlobal('navigator', sheet)
    expect(await shareFile(picture, 'a.png', 'T', 'texto')).toBe(status)
    expect(saved).toEqual(files)
    saved.length = 0
    expect(await shareFiles([{ blob: picture, name: 'a.png' }], 'T', 'texto')).toBe(status)
    expect(saved).toEqual([])
  },
)

test.each([
  ['Google Inc.', ['files', 'title', 'text']],
  ['Apple Computer, Inc.', ['files']],
])('pictures are shared with a text, except on Apple’s devices: %s', async (vendor, shared) => {
  const share = vi.fn(async (_data: ShareData) => {})
  vi.stubGlobal('navigator', { vendor, canShare: () => true, share })
  await shareFile(picture, 'a.png', 'T', 'texto')
  expect(Object.keys(share.mock.lastCall![0])).toEqual(shared)
})

test('in a frame that isn’t allowed to share, the browser isn’t even asked', () => {
  const canShare = vi.fn(() => true)
  vi.stubGlobal('navigator', { canShare })
  expect(canShareFiles()).toBe(true)
  vi.stubGlobal('document', { featurePolicy: { allowsFeature: () => false } })
  expect(canShareFiles()).toBe(true)
  vi.stubGlobal('window', { top: {} })
  expect(canShareFiles()).toBe(false)
  expect(canShare).toHaveBeenCalledTimes(2)
  vi.unstubAllGlobals()
  expect(canShareFiles()).toBe(false)
})

test('the native app shares, saves what it can’t share, and says when it can’t save', async () => {
  const gallery = { guardar: vi.fn(async () => ({ ruta: '/x' })), compartir: vi.fn(async () => {}) }
  shell.native = { gallery } as unknown as NativeShell
  expect(await shareFile(picture, 'a.png', 'Título', 'texto')).toBe('share')
  expect(gallery.compartir).toHaveBeenCalledWith({
    archivos: [{ nombre: 'a.png' }],
    texto: 'texto',
    asunto: 'Título',
  })
  const file = { blob: picture, name: 'a.png' }
  // Together, two pictures of 3 bytes exceed `MAX_NATIVE_FILE`, which is 5 here.
  expect(await shareFiles([file, file], 'T', '')).toBe('noshare')
  expect(gallery.compartir).toHaveBeenCalledTimes(1)
  gallery.compartir.mockRejectedValue(new Error('Share canceled'))
  expect(await shareFile(picture, 'a.png', 'T', '')).toBe('cancel')
  expect(gallery.guardar).not.toHaveBeenCalled()
  gallery.compartir.mockRejectedValue(new DOMException('', 'AbortError'))
  expect(await shareFile(picture, 'a.png', 'T', '')).toBe('noshare')
  expect(gallery.guardar).toHaveBeenCalledWith({ nombre: 'a.png' })
  gallery.guardar.mockRejectedValue(new Error())
  expect([await shareFile(picture, 'a.png', 'T', ''), await saveFile(picture, 'a.png')]).toEqual([
    'fail',
    'fail',
  ])
})

test('an archive has each file where its directory says', async () => {
  // The files begin at 0 and 45, their entries in the directory at 100 and 151, the archive's end record at 202.
  const data = [new Uint8Array(10).fill(7), new Uint8Array(20).fill(9)] as const
  const zip = await buildStoredZip([
    { name: 'a.png', blob: new Blob([data[0]]) },
    { name: 'b.png', blob: new Blob([data[1]]) },
  ])
  const view = new DataView(await zip.arrayBuffer())
  const long = (at: number) => view.getUint32(at, true)
  expect([zip.type, view.byteLength]).toEqual(['application/zip', 224])
  expect([long(0), long(45), long(100), long(202)]).toEqual([0x04034b50, 0x04034b50, 0x02014b50, 0x06054b50])
  expect([long(45 + 14), long(45 + 22)]).toEqual([nodeCrc32(data[1]), 20])
  // The second file's offset, as the directory has it; then the directory's own size and offset.
  expect([long(151 + 42), long(202 + 12), long(202 + 16)]).toEqual([45, 102, 100])
  expect((await buildStoredZip([])).size).toBe(22)
  expect(crc32(new TextEncoder().encode('123456789'))).toBe(0xcbf43926)
})
