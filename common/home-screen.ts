/** Whether the app was opened from an iPhone's home screen. Only there browsers set `standalone`. */
export function isOnIphoneHomeScreen(): boolean {
  return 'standalone' in navigator && navigator.standalone === true
}

/**
 * The `target` for a link that opens another app. In an app on an iPhone's home screen, `_blank` would leave an empty window
 * behind.
 */
export function otherAppTarget(): '_self' | '_blank' {
  return isOnIphoneHomeScreen() ? '_self' : '_blank'
}
