/** Only Chrome and browsers built on it have this; neither Safari nor Firefox, nor the native shell's web view. */
interface UserAgentData {
  getHighEntropyValues(names: string[]): Promise<{ platform: string; platformVersion: string }>
}

let hidesCamera = false

const { userAgentData } = (globalThis.navigator ?? {}) as { userAgentData?: UserAgentData }
userAgentData?.getHighEntropyValues(['platformVersion']).then(
  ({ platform, platformVersion }) => {
    hidesCamera = platform === 'Android' && Number.parseInt(platformVersion, 10) >= 13
  },
  () => {},
)

/**
 * The `accept` of a field for pictures. From Android 13 on, Chrome offers only photos that exist already where nothing but
 * pictures is accepted. With another type it offers the camera, too; this one belongs to no file.
 */
export function pictureTypes(): string {
  return hidesCamera ? 'image/*,android/allowCamera' : 'image/*'
}
