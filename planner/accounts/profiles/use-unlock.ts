import { useEffect, useRef, useState } from 'react'
import type { Profile } from '../../core/profile/profile.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { markFingerprintOffer, useFingerprintReader, verifyFingerprint } from './fingerprint.ts'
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

/** Opens a profile by its PIN, or by fingerprint where both the device and the profile have that. */
export function useUnlock(profile: Pick<Profile, 'pin' | 'salt' | 'bio'>, options: UnlockOptions) {
  const [digits, setDigits] = useState('')
  const [message, setMessage] = useState('')
  const [wrong, setWrong] = useState(0)
  const [right, setRight] = useState(false)
  const hasReader = useFingerprintReader()
  const [waitsForFinger, setWaitsForFinger] = useState(!!profile.bio && hasReader !== false)
  const wantsFinger = useRef(false)
  const isDone = useRef(false)
  const isChecking = useRef(false)
  const isShown = useRef(true)
  const latest = useLatest(options)

  function succeed(by: 'pin' | 'finger') {
    isDone.current = true
    setRight(true)
    latest.current.onRight(by)
  }

  async function check(pin: string) {
    if (isDone.current || isChecking.current) return
    if (options.isPaused?.()) return setDigits('')
    isChecking.current = true
    const isRight = await checkPin(pin, profile)
    isChecking.current = false
    if (isDone.current || !isShown.current) return
    if (isRight) {
      if (wantsFinger.current && !profile.bio) markFingerprintOffer()
      return succeed('pin')
    }
    setWrong(times => times + 1)
    setMessage(WRONG_PIN)
    setDigits('')
    options.onWrong?.()
  }

  async function readFinger() {
    if (options.isPaused?.()) return
    setWaitsForFinger(true)
    const { title, subtitle } = options
    const isVerified = await verifyFingerprint(title, subtitle)
    if (!isShown.current || isDone.current) return
    if (isVerified) succeed('finger')
    else setWaitsForFinger(false)
  }

  const readAtOnce = useLatest(readFinger)
  const { bio } = profile
  useEffect(() => {
    isShown.current = true
    if (bio && hasReader) readAtOnce.current()
    else if (hasReader === false) setWaitsForFinger(false)
    return () => {
      isShown.current = false
    }
  }, [bio, hasReader, readAtOnce])

  return {
    hasReader,
    waitsForFinger,
    right,
    /** The PIN pad's properties. */
    pad: {
      digits,
      onDigits: (next: string) => {
        setDigits(next)
        if (message === WRONG_PIN) setMessage('')
      },
      onFull: check,
      wrong,
      right,
      message,
    },
    askForFinger: () => {
      if (bio) return readFinger()
      wantsFinger.current = true
      setMessage('Pon tu PIN y después podrás activar la huella')
    },
    clear: () => {
      setDigits('')
      setMessage('')
    },
  }
}
