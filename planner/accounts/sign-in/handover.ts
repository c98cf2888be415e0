import { authService } from './auth.ts'

/** What the login screen and the sign-up wizard pass on to each other when one leads to the other. */
export const handover: {
  email: string
  /** The step at which an interrupted sign-up continues. */
  step?: 2 | 3
  /** The e-mail is of a Google account that nobody signed up with yet. */
  unknownGoogle?: boolean
} = { email: '' }

/**
 * Call this at the app's start, after `authService.ready()`. Returns what to show if the user comes back from Google's page:
 * the sign-up wizard, even if somebody is signed in, or the dialog that deletes the account.
 */
export function takeGoogleReturn(): 'signup' | 'delete' | undefined {
  const back = authService.takeGoogleReturn()
  if (!back || back.to === 'delete') return back?.to
  handover.email = back.email
  if (back.to === 'profile') handover.step = 3
  else handover.unknownGoogle = true
  return 'signup'
}
