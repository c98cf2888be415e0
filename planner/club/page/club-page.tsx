import { CircleQuestionMark } from 'lucide'
import { type RefObject, useEffect, useRef, useState } from 'react'
import { useStore } from 'zustand'
import './club-page.css'
import { useApp } from '../../core/profile/context.ts'
import { hasClubRights, isAdmin } from '../../core/profile/roles.ts'
import { classes } from '../../shell/base/classes.ts'
import { useOutsideClose } from '../../shell/base/outside-press.ts'
import { PageHeader } from '../../shell/controls/page-header.tsx'
import { useTabStrip } from '../../shell/controls/tab-strip.ts'
import { Tabs } from '../../shell/controls/tabs.tsx'
import { Icon, SvgIcon } from '../../shell/pictures/icons.tsx'
import { useClubDraft } from '../base/club-draft.ts'
import { closeOpenCard, clubPageState } from '../base/club-page-state.ts'
import { saveClub } from '../base/club-saving.ts'
import { clubIdentity, clubOverrideMode } from '../base/club-store.ts'
import { CLUB_HELP_TEXTS, type ClubTab } from '../base/club-texts.ts'
import { useClubStore } from '../base/shown-club.ts'
import { LeaveDialog } from '../controls/leave-dialog.tsx'
import { ClubTabContent } from './club-tab.tsx'
import { useAutosave } from './use-autosave.ts'

const TABS = [
  ['ident', 'Identidad'],
  ['inst', 'Instalaciones'],
  ['kits', 'Equipación'],
  ['ct', 'Cuerpo técnico'],
  ['org', 'Organización'],
] as const
const TAB_IDS = TABS.map(([id]) => id)

/** The club's settings. Guests never get here; a coach without club rights can't change anything in the first two tabs. */
export function ClubPage() {
  const { prof, go } = useApp()
  useClubStore()
  useAutosave(hasClubRights(prof))
  const draft = useClubDraft()
  useReopeningByUndo(go)

  const tab = useStore(clubPageState, state => state.tab)
  const bar = useRef<HTMLDivElement>(null)
  const content = useRef<HTMLDivElement>(null)
  const marker = useRef<HTMLDivElement>(null)
  const isStuck = useScrolledPast(marker)
  useTabStrip({
    barra: bar,
    pista: content,
    actual: tab,
    ids: TAB_IDS,
    activo: true,
    cambiar: id => showTab(id as ClubTab),
  })

  return (
    <>
      <PageHeader
        volver="Configuración"
        onVolver={() => go('settings')}
        claseTitulo="kh club-title"
        titulo={
          <>
            <StoredCrest /> Club
          </>
        }
        derecha={<Help tab={tab} />}
      />
      <div ref={marker} />
      <div ref={bar} className={classes('club-tab-bar', isStuck && 'stuck')}>
        <StoredCrest />
        <Tabs pestanas={TABS} actual={tab} onCambia={showTab} etiqueta="Apartados de Club" />
      </div>
      <div ref={content} className="club-content">
        {draft && <ClubTabContent tab={tab} draft={draft} />}
      </div>
      <LeaveDialog
        texto="Hay cambios sin guardar en los ajustes del club. Si sales ahora, se perderán."
        save={saveClub}
      />
    </>
  )
}

function showTab(tab: ClubTab): void {
  closeOpenCard()
  clubPageState.setState({ tab })
}

/** Lets an undo that is pressed elsewhere open the page (`ir`), and runs it once the page is open (`pend`). */
function useReopeningByUndo(go: (view: 'setclub') => void): void {
  useEffect(() => {
    const { pend } = clubPageState.getState()
    clubPageState.setState({ shown: true, ir: () => go('setclub'), pend: undefined })
    pend?.()
    return () => clubPageState.setState({ shown: false })
  }, [go])
}

/** Whether the marker has gone under the app's header. */
function useScrolledPast(marker: RefObject<HTMLElement | null>): boolean {
  const [isPast, setIsPast] = useState(false)
  useEffect(() => {
    const observer = new IntersectionObserver(entries => setIsPast(!entries.at(-1)!.isIntersecting), {
      rootMargin: '-72px 0px 100% 0px',
    })
    observer.observe(marker.current!)
    return () => observer.disconnect()
  }, [marker])
  return isPast
}

function StoredCrest() {
  const logo = clubIdentity()?.logo
  return <span className="club-mark">{logo ? <img src={logo} alt="" /> : <Icon k="sd" z={26} />}</span>
}

function Help({ tab }: { tab: ClubTab }) {
  const { prof } = useApp()
  const box = useRef<HTMLDivElement>(null)
  const [open, setOpen] = useState(false)
  useOutsideClose(box, open, () => setOpen(false))
  const note = savingNote(tab, isAdmin(prof))
  return (
    <div ref={box} className="club-help">
      <button
        type="button"
        title="Ayuda de este apartado"
        aria-label="Ayuda de este apartado"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        <SvgIcon d={CircleQuestionMark} />
      </button>
      {open && (
        <div className="club-tip" role="note">
          <p>{CLUB_HELP_TEXTS[tab]}</p>
          {note && <b>{note}</b>}
        </div>
      )}
    </div>
  )
}

function savingNote(tab: ClubTab, admin: boolean): string {
  if (clubOverrideMode()) return 'Se guarda solo y lo que cambies es solo para ti.'
  if (tab !== 'ident' && tab !== 'inst') return ''
  return admin
    ? 'Se guarda solo y vale para todos los perfiles.'
    : 'Estos datos solo los cambia el administrador.'
}
