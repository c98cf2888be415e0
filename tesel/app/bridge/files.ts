import { downloadFiles, MAX_NATIVE_FILE, nativeFile } from '../../../common/files.ts'
import { native } from '../../../common/native.ts'
import { hasSafariEngine } from '../../../common/safari.ts'
import type { NamedBlob } from './zip.ts'

/** Saving and sharing files. Nothing here throws: the caller turns the answer into a message. */

/**
 * `download`: saved. `share`: handed to a share sheet. `noshare`: sharing is impossible here; a single file was saved
 * instead. `cancel`: the coach closed the sheet. `late`: preparing the files took so long that the browser wants
 * another press before it opens the sheet. `fail`: not saved.
 */
export type ShareStatus = 'download' | 'share' | 'noshare' | 'cancel' | 'late' | 'fail'

/** An app on an iPhone's home screen can't download: it opens the share sheet, from which the coach can save the file. */
export async function saveFile(
  blob: Blob,
  name: string,
): Promise<'download' | 'share' | 'cancel' | 'late' | 'fail'> {
  try {
    if (!native) return await downloadFiles([new File([blob], name, { type: blob.type })])
    await native.gallery.guardar(await nativeFile(blob, name))
    return 'download'
  } catch (error) {
    if (native) return 'fail'
    if (isClosedSheet(error)) return 'cancel'
    return navigator.userActivation?.isActive === false ? 'late' : 'fail'
  }
}

/** Whether there is a share sheet that takes pictures. */
export function canShareFiles(): boolean {
  if (native) return true
  try {
    const { permissionsPolicy: policy, featurePolicy = policy } = document as PolicyDocument
    const isFramed = window.top !== window
    if (isFramed && featurePolicy && !featurePolicy.allowsFeature('web-share')) return false
    return navigator.canShare({ files: [new File(['.'], 'a.png', { type: 'image/png' })] })
  } catch {
    return false
  }
}

/** Shares one file, or saves it where that is impossible. */
export async function shareFile(
  blob: Blob,
  name: string,
  title: string,
  text: string,
): Promise<Exclude<ShareStatus, 'download'>> {
  const shared = await shareFiles([{ blob, name }], title, text)
  if (shared !== 'noshare') return shared
  const saved = await saveFile(blob, name)
  return saved === 'download' ? 'noshare' : saved
}

/** Shares several files at once. On `noshare` nothing has happened to them. */
export async function shareFiles(
  files: readonly NamedBlob[],
  title: string,
  text: string,
): Promise<'share' | 'noshare' | 'cancel' | 'late'> {
  // On Apple's devices, apps that are given files and a text often take the text alone.
  const words = hasSafariEngine() ? {} : { title, text }
  try {
    if (native) {
      // All files go to the native shell in one message, and it never answers one that is too long.
      if (files.reduce((bytes, { blob }) => bytes + blob.size, 0) > MAX_NATIVE_FILE) return 'noshare'
      const archivos = await Promise.all(files.map(({ blob, name }) => nativeFile(blob, name)))
      await native.gallery.compartir({ archivos, texto: words.text, asunto: words.title })
      return 'share'
    }
    const data = {
      files: files.map(({ blob, name }) => new File([blob], name, { type: blob.type })),
      ...words,
    }
    if (!navigator.canShare?.(data)) return 'noshare'
    if (navigator.userActivation?.isActive === false) return 'late'
    await navigator.share(data)
    return 'share'
  } catch (error) {
    return isClosedSheet(error) ? 'cancel' : 'noshare'
  }
}

function isClosedSheet(error: unknown): boolean {
  return native ? /cancel/i.test(String(error)) : (error as DOMException)?.name === 'AbortError'
}

/** Browsers have the list of what a page may do inside a frame under one of these two names. */
interface PolicyDocument extends Document {
  permissionsPolicy?: { allowsFeature: (feature: string) => boolean }
  featurePolicy?: PolicyDocument['permissionsPolicy']
}
