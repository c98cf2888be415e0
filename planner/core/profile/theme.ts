/** Sets the page's colours to light or dark; anything else leaves them to the device. */
export function applyThemeAttribute(theme: string | undefined): void {
  const root = document.documentElement
  if (theme === 'light' || theme === 'dark') root.dataset.theme = theme
  else delete root.dataset.theme
}
