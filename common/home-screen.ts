/** Whether the app was opened from an iPhone's home screen. Only there browsers set `standalone`. */
export function isOnIphoneHomeScreen(): boolean {
  return 'standalone' in navigator && navigator.standalone === true
}
