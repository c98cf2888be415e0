/** Whether the app was opened from an iPhone's home screen. Only there browsers set `standalone`. */
export function isOnIphoneHomeScreen(): boolean {
  return 'standalone' in navigator && navigator.standalone === true
}

/** The `target` of a link that another app opens: on an iPhone's home screen a new window would stay behind, empty. */
export function otherAppTarget(): '_self' | '_blank' {
  return isOnIphoneHomeScreen() ? '_self' : '_blank'
}
