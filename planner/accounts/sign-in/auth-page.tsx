import { type CSSProperties, type ReactNode, useLayoutEffect } from 'react'
import './auth-page.css'
import { isHexColour } from '../../../common/text.ts'
import { contrastRatio, fixContrast, inkColor } from '../../core/base/colour.ts'
import { profilePalette } from '../../core/profile/profile.ts'
import { Spinner } from '../../shell/controls/spinner.tsx'
import { BrandLogo } from '../../shell/pictures/brand-logo.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import type { AccountCard } from './device-memory.ts'
import { WordArt } from './word-art.tsx'

interface AuthPageProps {
  children: ReactNode
  /** The colours of the user's club, if this device remembers it; without them the page keeps its present ones. */
  theme?: AccentColours | undefined
  /** The brand panel's colour. */
  col?: string | undefined
  /** The club that the brand panel shows in place of the app's own logo. */
  brand?: { logo?: string; name?: string } | undefined
}

/** What signing in, signing up and setting up a club share: a panel with the brand, and one for the form. */
export function AuthPage({ children, theme, col, brand }: AuthPageProps) {
  useAccent(theme)
  const panel = isHexColour(col) ? col : profilePalette[0]
  const ink = inkColor(panel)
  const colours = { '--panel': panel, '--panel-ink': ink, '--logo-box': ink, '--logo-mark': panel }
  return (
    <main className="auth-page">
      <div className="auth-brand" style={colours as CSSProperties}>
        <div className="auth-logo">
          {brand?.logo || brand?.name ? (
            <>
              {brand.logo && <img src={brand.logo} alt="Escudo" />}
              <b>{brand.name}</b>
            </>
          ) : (
            <BrandLogo />
          )}
        </div>
        <div className="auth-space">
          <WordArt />
        </div>
        <TaglinePanel />
      </div>
      <div className="auth-form">
        <div className="auth-column">{children}</div>
      </div>
    </main>
  )
}

function TaglinePanel() {
  return (
    <div className="auth-tag">
      <p className="auth-when">Durante la semana</p>
      <p className="auth-slogan">
        <span>Planifica.</span> <span>Entrena.</span> <span>Para.</span>
      </p>
      <ul>
        {[
          'Diseña sesiones de entrenamiento específicas para porteros.',
          'Estructura tareas y ejercicios técnicos y tácticos.',
          'Adapta el trabajo a cualquier categoría, de base a élite.',
        ].map(point => (
          <li key={point}>
            <Icon k="ck" z={22} />
            {point}
          </li>
        ))}
      </ul>
    </div>
  )
}

/** The accent colour (`ko`) and that of text on it (`ink`), each for light and for dark looks. */
interface AccentColours {
  readonly ko: string
  readonly ink: string
}

/** The colour of the account's club, changed if it wouldn't stand out on the page; `undefined` without a club. */
export function authThemeColours(card: AccountCard | undefined): AccentColours | undefined {
  if (!card?.club || !card.color) return undefined
  const [light, dark] = ['#FFFFFF', '#1D1D1F'].map(background =>
    contrastRatio(card.color, background) < 3 ? fixContrast(card.color, background) : card.color,
  ) as [string, string]
  return { ko: `light-dark(${light}, ${dark})`, ink: `light-dark(${inkColor(light)}, ${inkColor(dark)})` }
}

/** Sets the colours on the page's body, so that dialogs over the page have them, too. */
function useAccent(theme: AccentColours | undefined): void {
  const { ko, ink } = theme ?? {}
  useLayoutEffect(() => {
    if (!ko || !ink) return
    const { classList, style } = document.body
    const colours = { '--accent': ko, '--main': ko, '--accent-ink': ink }
    classList.add('own-accent')
    for (const [name, colour] of Object.entries(colours)) style.setProperty(name, colour)
    return () => {
      classList.remove('own-accent')
      for (const name of Object.keys(colours)) style.removeProperty(name)
    }
  }, [ko, ink])
}

/** Shown while a new account's profile and club are being created. */
export function PreparingClub() {
  return (
    <div className="auth-wait" role="status">
      <Spinner />
      <h1>Preparando tu club…</h1>
      <p>Un momento, estamos creando tu perfil.</p>
    </div>
  )
}
