/**
 * Asks the browser to keep the site's data when the device runs out of space. Firefox, the only browser without a `vendor`,
 * would ask the user, so there it is done only with `mayAskUser`.
 */
export function askForLastingStorage(mayAskUser = false): void {
  if (navigator.vendor || mayAskUser) void navigator.storage?.persist?.().catch(() => {})
}
