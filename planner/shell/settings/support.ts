import { settings } from '../../../common/settings.ts'

/** Shown in the help, and sent with reports. */
export const APP_VERSION = '1.1.32'

export const SUPPORT_EMAIL = settings.supportEmail

/** A link that opens the device's mail app with a message to the support. */
export function supportMailto(subject: string, body: string): string {
  return `mailto:${SUPPORT_EMAIL}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`
}
