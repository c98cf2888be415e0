import { svg as html, type Markup } from '../common/markup.ts'

/** Stand-ins for the pages that the hosted service shows outside the app: what a mailed link opens, and Google's sign-in. */

export function messagePage(title: string, text: string): Markup {
  return page(title, html`<p>${text}</p>`)
}

export function newPasswordPage(email: string): Markup {
  return page(
    'Nueva contraseña',
    html`<p>Para ${email}</p>
<form method="post"><input name="password" type="password" placeholder="Contraseña nueva" autocomplete="new-password" required minlength="6" /><button>Guardar</button></form>`,
  )
}

export function googlePage(): Markup {
  return page(
    'Google (simulado)',
    html`<p>Esta página hace de Google en la nube local: vale cualquier correo.</p>
<form><input name="email" type="email" placeholder="correo@ejemplo.es" required /><button>Continuar</button></form>
<script>${GOOGLE_CHOICE}</script>`,
  )
}

const GOOGLE_CHOICE = html`
  const asked = new URLSearchParams(location.search)
  document.forms[0].onsubmit = event => {
    event.preventDefault()
    const email = event.target.email.value.trim().toLowerCase()
    const identity = JSON.stringify({ sub: 'google-' + email, email })
    const answer = new URL(location.origin + location.pathname)
    answer.searchParams.set('providerId', 'google.com')
    answer.searchParams.set('id_token', identity)
    const authEvent = {
      type: asked.get('authType'),
      eventId: asked.get('eventId') || null,
      urlResponse: String(answer),
      sessionId: 'local',
      postBody: null,
      tenantId: null,
      error: null,
    }
    if (window.opener) {
      window.opener.postMessage({ velmarGoogle: authEvent }, '*')
      setTimeout(() => window.close(), 50)
    } else {
      location.href = asked.get('redirectUrl').split('#')[0] + '#velmar-google=' + encodeURIComponent(JSON.stringify(authEvent))
    }
  }
`

function page(title: string, content: Markup): Markup {
  return html`<!doctype html>
<html lang="es"><meta charset="utf-8" /><meta name="viewport" content="width=device-width, initial-scale=1" />
<title>${title}</title>
<style>body{font:18px/1.5 system-ui;max-width:26em;margin:15vh auto;padding:0 1.5em}input,button{font:inherit;width:100%;padding:.6em;margin:.3em 0;box-sizing:border-box}</style>
<h1>${title}</h1>${content}</html>`
}

/**
 * The web client loads a script of Google's to learn what its sign-in window answered, and skips that when the
 * page already has `gapi.iframes.Iframe`. This script is put into pages served for development and tests, so that
 * Google sign-in by window and by redirect works without the internet.
 */
export const GAPI_SCRIPT = `(() => {
  let deliver
  const returned = /#velmar-google=(.+)/.exec(location.hash)
  if (returned) history.replaceState(history.state, '', location.pathname + location.search)
  addEventListener('message', event => {
    if (event.data && event.data.velmarGoogle && deliver) deliver({ authEvent: event.data.velmarGoogle })
  })
  const frame = {
    restyle: () => Promise.resolve(),
    ping: done => Promise.resolve(done && done()),
    register(name, handler) {
      if (name !== 'authEvent') return
      deliver = handler
      const none = { type: 'unknown', eventId: null, error: { code: 'auth/no-auth-event' } }
      setTimeout(() => handler({ authEvent: returned ? JSON.parse(decodeURIComponent(returned[1])) : none }), 0)
    },
    send(name, message, answer) {
      // The client always throws in this answer; it must not reach the page.
      setTimeout(() => { try { answer([{ webStorageSupport: true }]) } catch {} }, 0)
    },
  }
  const context = { open: (options, opened) => Promise.resolve(opened ? opened(frame) : frame) }
  globalThis.gapi = { load: (name, options) => options.callback(), iframes: { Iframe: {}, getContext: () => context, CROSS_ORIGIN_IFRAMES_FILTER: 0 } }
})()`
