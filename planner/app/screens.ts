import type { ComponentType } from 'react'
import { lazyScreen } from './lazy-screen.tsx'

/** The large screens: their code is fetched apart from the start's. */

export const SignupWizard = lazyScreen(async () => (await import('../accounts/signup.tsx')).SignupWizard)

export const AppFrame = lazyScreen(async () => (await import('./plain-frame.tsx')).PlainFrame)

/** Follows a sign-up that asked for it, once the club's pages are there. */
export const ClubSetup = undefined as ComponentType | undefined
