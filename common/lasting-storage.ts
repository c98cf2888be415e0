/**
 * Asks the browser to keep the site's data when the device runs out of space. Firefox, the only browser without a `vendor`,
 * passes the question on to the user, which `mayAskUser` allows.
 */
export function askForLastingStorage(mayAskUser = false): void {
  if (navigator.vendor || mayAskUser) void navigator.storage?.persist?.().catch(() => {})
}
