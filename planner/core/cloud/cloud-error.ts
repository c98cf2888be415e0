/** What can go wrong with the cloud, with the sentence that a screen shows. */
const MESSAGES = {
  'velmar/doc-too-large':
    'El contenido (por ejemplo una imagen) es demasiado grande para guardarlo en la nube. Usa una imagen más pequeña.',
  'velmar/device-full': 'No queda espacio para guardar más.',
  'velmar/device-lost': 'Ahora no se puede guardar. Cierra la app y vuelve a abrirla.',
  'velmar/offline-no-data': 'Conéctate a Internet la primera vez para descargar tus datos en este aparato.',
  'velmar/timeout': 'tiempo agotado',
  'velmar/pending': 'No se pudieron subir los cambios. Comprueba la conexión a Internet.',
  'velmar/closed': 'Ya no puedes guardar en este perfil.',
} as const

export type CloudErrorCode = keyof typeof MESSAGES

export class CloudError extends Error {
  override readonly name = 'CloudError'

  constructor(readonly code: CloudErrorCode) {
    super(MESSAGES[code])
  }
}

/** The code of a failure, from the cloud's services or the planner itself; empty for any other error. */
export function codeOf(error: unknown): string {
  const code = (error as { code?: unknown } | null | undefined)?.code
  return typeof code === 'string' ? code : ''
}

/** A failure with one of the database's own codes. */
export function failure(code: string): Error & { code: string } {
  return Object.assign(new Error(code), { code })
}

/** Neither the server nor the device's copy could answer. */
export function isWithoutData(error: unknown): error is CloudError {
  return error instanceof CloudError && error.code === 'velmar/offline-no-data'
}

/** Throws the error again, or `velmar/offline-no-data` if the server couldn't be reached. */
export function failWithoutData(error: unknown): never {
  throw isUnreachable(error) ? new CloudError('velmar/offline-no-data') : error
}

/** A server whose quota is used up counts as out of reach, as it does for the database's own client. */
export function isUnreachable(error: unknown): boolean {
  return ['unavailable', 'velmar/timeout', 'resource-exhausted'].includes(codeOf(error))
}

/** The device stores nothing more: it has no room left, or the page has lost its storage. */
export function isDeviceFull(error: unknown): error is CloudError {
  return error instanceof CloudError && ['velmar/device-full', 'velmar/device-lost'].includes(error.code)
}

export const OFFLINE_NO_DATA_MSG = MESSAGES['velmar/offline-no-data']

/** What a screen says of a failure: its own sentence, if it has one, else `otherwise`. */
export function sentenceOf(error: unknown, otherwise: string): string {
  return error instanceof CloudError ? error.message : otherwise
}
