import { Button } from '../../shell/controls/button.tsx'

/** Facebook, Messenger, Instagram, LinkedIn and TikTok open links in a browser of their own, in which Google refuses to sign in. */
const REFUSED_BROWSERS = /FBA[NV]|Instagram|LinkedInApp|musical_ly|BytedanceWebview/

export function GoogleButton({ disabled, onClick }: { disabled: boolean; onClick: () => void }) {
  if (REFUSED_BROWSERS.test(navigator.userAgent))
    return (
      <p className="auth-links">
        Google no permite entrar desde aquí. Usa tu correo, o abre la página en tu navegador.
      </p>
    )
  return (
    <>
      <div className="auth-or">o</div>
      <Button type="button" tipo="contorno" className="auth-wide" disabled={disabled} onClick={onClick}>
        <svg width="20" height="20" viewBox="0 0 24 24" aria-hidden="true">
          <path
            fill="#4285f4"
            d="M22.56 12.25c0-.78-.07-1.53-.2-2.25H12v4.26h5.92a5.06 5.06 0 0 1-2.21 3.31v2.77h3.57c2.08-1.92 3.28-4.74 3.28-8.09z"
          />
          <path
            fill="#34a853"
            d="M12 23c2.97 0 5.46-.98 7.28-2.66l-3.57-2.77c-.98.66-2.23 1.06-3.71 1.06-2.86 0-5.29-1.93-6.16-4.53H2.18v2.84A11 11 0 0 0 12 23z"
          />
          <path
            fill="#fbbc05"
            d="M5.84 14.1A6.6 6.6 0 0 1 5.49 12c0-.73.13-1.43.35-2.1V7.07H2.18a11 11 0 0 0 0 9.87z"
          />
          <path
            fill="#ea4335"
            d="M12 5.38c1.62 0 3.06.56 4.21 1.64l3.15-3.15A10.5 10.5 0 0 0 12 1 11 11 0 0 0 2.18 7.07L5.84 9.9C6.71 7.31 9.14 5.38 12 5.38z"
          />
        </svg>
        Continuar con Google
      </Button>
    </>
  )
}
