import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import './club-setup.css'
import { AuthPage, PreparingClub } from '../../accounts/sign-in/auth-page.tsx'
import { useApp } from '../../core/profile/context.ts'
import { useBackStep } from '../../shell/base/use-back-step.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { messageOf, useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { useTeamFolders } from '../../shell/frame/follow-teams.ts'
import { useProfileData } from '../../shell/frame/profile-data.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { isLoaded, loadKey, useLoadedVersion } from '../../shell/views/loading-gate.ts'
import { type ClubDraft, useClubDraft } from '../base/club-draft.ts'
import { clubPageState } from '../base/club-page-state.ts'
import { teamJumpRequest } from '../kits/team-jump.ts'
import { ClubTabContent } from './club-tab.tsx'
import { CLUB_SETUP_STEPS, isEmptyStep, saveStep, takeSignupClub } from './setup-steps.ts'

const STEPS = CLUB_SETUP_STEPS.length

/** Leads a new account through the tabs of the club's page; a step is saved when it is left. */
export function ClubSetupWizard() {
  const { prof, onb } = useApp()
  useProfileData()
  useTeamFolders()
  useLoadedVersion()
  const opened = useClubDraft()
  const draft = prof && isLoaded(loadKey(prof.id, prof.id)) ? opened : undefined
  const isReady = !!draft
  useEffect(() => {
    if (isReady && onb) takeSignupClub(onb)
  }, [isReady, onb])

  const club = draft ?? onb
  return (
    <AuthPage col={club?.logo ? club.c1 : undefined} brand={club}>
      {draft ? <Steps draft={draft} /> : <PreparingClub />}
    </AuthPage>
  )
}

function Steps({ draft }: { draft: Readonly<ClubDraft> }) {
  const { at, busy, goTo } = useSteps()
  const { k, t, d } = CLUB_SETUP_STEPS[at]!
  const isLast = at === STEPS - 1
  return (
    <div className="club-setup">
      <h1>Tu club</h1>
      <p className="club-setup-subtitle">
        <b>{`${at + 1} de ${STEPS} · ${t}.`}</b> {d}
      </p>
      <nav className="club-setup-steps" aria-label="Pasos del club">
        {CLUB_SETUP_STEPS.map((step, i) => (
          <button
            key={step.k}
            type="button"
            disabled={busy}
            aria-current={i === at ? 'step' : undefined}
            aria-label={`Paso ${i + 1} de ${STEPS}: ${step.t}`}
            onClick={() => i !== at && goTo(i)}
          >
            <i>{i < at ? <Icon k="ck" z={17} /> : i + 1}</i>
            {step.t}
          </button>
        ))}
      </nav>
      {/* Inert during a save, which replaces the draft: what is typed meanwhile would be lost. */}
      <div key={k} className="club-setup-content" inert={busy}>
        <ClubTabContent tab={k} draft={draft} alta />
      </div>
      <footer>
        <Button
          className="club-setup-back"
          title="Atrás"
          aria-label="Atrás"
          disabled={busy || at === 0}
          onClick={() => goTo(at - 1)}
        >
          <Icon k="cl" z={22} />
        </Button>
        {!isLast && (
          <Button tipo="contorno" disabled={busy} onClick={() => goTo(STEPS)}>
            <Icon k="ck" z={19} />
            Terminar y entrar
          </Button>
        )}
        {/* A double tap would skip a step, or end the set-up for good. */}
        <Button tipo="acento" disabled={busy} onClick={event => event.detail < 2 && goTo(at + 1)}>
          {isLast ? 'Terminar y entrar' : isEmptyStep(k, draft) ? 'Saltar' : 'Siguiente'}
        </Button>
      </footer>
    </div>
  )
}

/** The current step, and `goTo`, which saves it and opens another one. After the last step, it opens the app. */
function useSteps() {
  const { endOnb } = useApp()
  const [at, setAt] = useState(0)
  const [backTries, setBackTries] = useState(0)
  const task = useTask()

  const goTo = (step: number) =>
    task.run(async () => {
      if (!(await saveStep())) return
      if (step === STEPS) endOnb()
      else setAt(step)
      window.scrollTo({ top: 0, behavior: 'instant' })
    }, messageOf)

  // Going back uses up a history entry, even if the step can't be left. Counting these tries adds a new entry each time.
  useBackStep(
    at > 0,
    () => {
      setBackTries(backTries + 1)
      void goTo(at - 1)
    },
    `${at} ${backTries}`,
  )

  // The links to kits and staff in a team's card lead to the step that has them.
  const wanted = useStore(teamJumpRequest, ({ request }) => request)
  const latest = useLatest(goTo)
  useEffect(() => {
    if (wanted) void latest.current(CLUB_SETUP_STEPS.findIndex(({ k }) => k === wanted.what))
  }, [wanted, latest])

  // Undoing a change calls `ir`, if there is one, to open the club's page first. The set-up needs no other page.
  useEffect(() => {
    clubPageState.setState({ shown: true, ir: undefined })
    return () => clubPageState.setState({ shown: false })
  }, [])

  return { at, busy: task.busy, goTo }
}
