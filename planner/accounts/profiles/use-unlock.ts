import { useEffect, useRef, useState } from 'react'
import { useApp } from '../../core/profile/context.ts'
import type { Profile } from '../../core/profile/profile.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import {
  markFingerprintOffer,
  opensByFinger,
  useFingerprintReader,
  verifyFingerprint,
} from './fingerprint.ts'
import { checkPin } from './pin.ts'

interface UnlockOptions {
  /** What the phone says while it waits for the finger. */
  title: string
  subtitle: string
  /** After too many wrong PINs nothing is checked for a while. */
  isPaused?: () => boolean
  onWrong?: () => void
  /** Called once, for whichever is right first. */
  onRight: (by: 'pin' | 'finger') => void
}

const WRONG_PIN = 'PIN incorrecto'

/**
 * Opens a profile by its PIN, or by fingerprint if the profile has activated that on this device. `pick` finds the profile
 * in the account's latest list, as another device may have changed its PIN or deleted it.
 */
export function useUnlock(
  pick: (profiles: readonly Profile[]) => Profile | undefined,
  options: UnlockOptions,
) {
  const { profs, reloadProfiles } = useApp()
  const profile = pick(profs)
  const mayUseFinger = !!profile && opensByFinger(profile)
  const [digits, setDigits] = useState('')
  const [message, setMessage] = useState('')
  const [wrong, setWrong] = useState(0)
  const [right, setRight] = useState(false)
  const hasReader = useFingerprintReader()
  const [waitsForFinger, setWaitsForFinger] = useState(mayUseFinger && hasReader !== false)
  const wantsFinger = useRef(false)
  const isDone = useRef(false)
  const isChecking = useRef(false)
  const isShown = useRef(true)
  const latest = useLatest(options)

  /** The newest profiles. They are requested at a PIN's first digit, so that they have usually arrived by its last. */
  const requestedProfiles = useRef<Promise<readonly Profile[]>>(undefined)
  const requestProfiles = useLatest(() => {
    requestedProfiles.current = reloadProfiles()
    return requestedProfiles.current
  })

  function succeed(by: 'pin' | 'finger') {
    isDone.current = true
    setRight(true)
    latest.current.onRight(by)
  }

  async function check(pin: string) {
    if (isDone.current || isChecking.current) return
    if (options.isPaused?.()) return setDigits('')
    isChecking.current = true
    // If the PIN is wrong, reads the profiles again: another device may just have changed it.
    const profile =
      (await profileWithPin(pin, requestedProfiles.current)) ??
      (await profileWithPin(pin, requestProfiles.current()))
    isChecking.current = false
    if (isDone.current || !isShown.current) return
    if (profile) {
      if (wantsFinger.current && !opensByFinger(profile)) markFingerprintOffer()
      return succeed('pin')
    }
    setWrong(times => times + 1)
    setMessage(WRONG_PIN)
    setDigits('')
    options.onWrong?.()
  }

  async function profileWithPin(pin: string, latestProfiles?: Promise<readonly Profile[]>) {
    const profile = pick((await latestProfiles) ?? [])
    return profile && (await checkPin(pin, profile)) ? profile : undefined
  }

  async function readFinger() {
    if (options.isPaused?.()) return
    setWaitsForFinger(true)
    const { title, subtitle } = options
    const latestProfiles = requestProfiles.current()
    const isVerified = await verifyFingerprint(title, subtitle)
    const profile = isVerified && pick(await latestProfiles)
    if (!isShown.current || isDone.current) return
    if (profile && opensByFinger(profile)) succeed('finger')
    else setWaitsForFinger(false)
  }

  const readAtOnce = useLatest(readFinger)
  useEffect(() => void requestProfiles.current(), [requestProfiles])
  useEffect(() => {
    isShown.current = true
    if (mayUseFinger && hasReader) readAtOnce.current()
    else if (hasReader === false) setWaitsForFinger(false)
    return () => {
      isShown.current = false
    }
  }, [mayUseFinger, hasReader, readAtOnce])

  return {
    hasReader,
    waitsForFinger,
    right,
    /** The PIN pad's properties. */
    pad: {
      digits,
      onDigits: (next: string) => {
        if (!digits) requestProfiles.current()
        setDigits(next)
        if (message === WRONG_PIN) setMessage('')
      },
      onFull: check,
      wrong,
      right,
      message,
    },
    askForFinger: () => {
      if (mayUseFinger) return readFinger()
      wantsFinger.current = true
      setMessage('Pon tu PIN y después podrás activar la huella')
    },
    clear: () => {
      setDigits('')
      setMessage('')
    },
  }
}
