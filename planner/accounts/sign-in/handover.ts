import { authService } from './auth.ts'

/** What the login screen and the sign-up wizard tell each other when one leads to the other. */
export const handover: {
  email: string
  /** The step at which a sign-up goes on after its page was left. */
  step?: 2 | 3
  /** The e-mail is of a Google account that nobody signed up with yet. */
  unknownGoogle?: boolean
} = { email: '' }

/**
 * To be called at the app's start, after `authService.ready()`. Tells what to show if the page comes back from Google's:
 * "signup" is the app's phase, whoever is signed in; "delete" is the dialog that deletes the account, over the app.
 */
export function takeGoogleReturn(): 'signup' | 'delete' | undefined {
  const back = authService.takeGoogleReturn()
  if (!back || back.to === 'delete') return back?.to
  handover.email = back.email
  if (back.to === 'profile') handover.step = 3
  else handover.unknownGoogle = true
  return 'signup'
}
