import { type ReactNode, useState } from 'react'
import './help-page.css'
import { otherAppTarget } from '../../../common/home-screen.ts'
import { useApp, type View } from '../../core/profile/context.ts'
import type { Profile } from '../../core/profile/profile.ts'
import { isViewer } from '../../core/profile/roles.ts'
import { shownClub } from '../../core/teams/club-services.ts'
import { Button } from '../controls/button.tsx'
import { CheckBox } from '../controls/check-box.tsx'
import { CollapsibleSection } from '../controls/section.tsx'
import { Icon } from '../pictures/icons.tsx'
import { GUIDE, QUESTIONS } from './help-texts.ts'
import { SettingsHeader } from './settings-header.tsx'
import { APP_VERSION, SUPPORT_EMAIL, supportMailto } from './support.ts'

/** A short guide, answers to frequent questions, and a way to tell what went wrong. */
export function HelpPage() {
  return (
    <>
      <SettingsHeader t="Ayuda y tutoriales" />
      <div className="settings-page">
        <CollapsibleSection cls="kcard" t="Guía rápida">
          {GUIDE.map(([task, steps]) => (
            <Entry key={task} title={task}>
              <ol>
                {steps.map(step => (
                  <li key={step}>{step}</li>
                ))}
              </ol>
            </Entry>
          ))}
        </CollapsibleSection>
        <CollapsibleSection cls="kcard" t="Preguntas frecuentes">
          {QUESTIONS.map(([question, answer]) => (
            <Entry key={question} title={question}>
              <p>{answer}</p>
            </Entry>
          ))}
        </CollapsibleSection>
        <Report />
        <CollapsibleSection cls="kcard" t="Contacto">
          {SUPPORT_EMAIL && (
            <p>
              Soporte: <a href={`mailto:${SUPPORT_EMAIL}`}>{SUPPORT_EMAIL}</a>
            </p>
          )}
          <p>Versión de la app: {APP_VERSION}</p>
        </CollapsibleSection>
      </div>
    </>
  )
}

function Entry({ title, children }: { title: string; children: ReactNode }) {
  return (
    <details className="help-page">
      <summary>
        {title}
        <Icon k="cd" z={20} />
      </summary>
      {children}
    </details>
  )
}

function Report() {
  const { prof, view } = useApp()
  const [text, setText] = useState('')
  const [withData, setWithData] = useState(true)
  const [status, setStatus] = useState('')
  const message = () => text.trim() + (withData ? `\n\n— Datos técnicos —\n${technicalData(prof, view)}` : '')

  function send() {
    if (!text.trim()) return setStatus('Escribe primero qué ha pasado.')
    window.open(supportMailto('Reporte VELMAR Norba', message()), otherAppTarget(), 'noopener')
  }

  return (
    <CollapsibleSection cls="kcard help-page-report" t="Reportar un fallo o sugerir una mejora">
      <p>
        Cuéntanos qué ha pasado o qué te gustaría. Podemos incluir datos técnicos para encontrar el fallo
        antes.
      </p>
      <textarea
        className="field-input"
        rows={4}
        placeholder="Describe el fallo o la sugerencia…"
        aria-label="Descripción del fallo o sugerencia"
        value={text}
        onChange={event => setText(event.target.value)}
      />
      <CheckBox checked={withData} onChange={setWithData}>
        Incluir datos técnicos (versión, rol, pantalla y navegador)
      </CheckBox>
      <div className="help-page-body">
        {SUPPORT_EMAIL && (
          <Button type="button" tipo="acento" onClick={send}>
            <Icon k="ml" z={17} />
            Enviar por correo
          </Button>
        )}
        <Button
          type="button"
          onClick={async () =>
            setStatus((await copyText(message())) ? 'Mensaje copiado.' : 'No se pudo copiar.')
          }
        >
          <Icon k="cp" z={17} />
          Copiar el mensaje
        </Button>
      </div>
      <p role="status">{status}</p>
    </CollapsibleSection>
  )
}

function technicalData(profile: Profile | undefined, view: View): string {
  const role = isViewer(profile) ? 'Invitado' : profile?.admin ? 'Administrador' : 'Entrenador'
  return [
    `Versión de la app: ${APP_VERSION}`,
    `Club: ${shownClub.getState().identity?.name || '—'}`,
    `Rol: ${role}`,
    `Pantalla: ${view}`,
    `Navegador: ${navigator.userAgent}`,
    `Tamaño: ${window.innerWidth}x${window.innerHeight}`,
  ].join('\n')
}

async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return copyBySelecting(text)
  }
}

/** For pages that may not write to the clipboard by themselves, such as those served without encryption. */
function copyBySelecting(text: string): boolean {
  const area = document.createElement('textarea')
  area.value = text
  area.style.cssText = 'position:fixed;opacity:0'
  document.body.append(area)
  area.select()
  try {
    return document.execCommand('copy')
  } catch {
    return false
  } finally {
    area.remove()
  }
}
