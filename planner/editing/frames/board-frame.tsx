import { useRef, useState } from 'react'
import { isDataImage } from '../../../common/image.ts'
import type { PlannerInit } from '../../../tesel/app/embed/init.ts'
import { isRecord, type StoredRecord, textOf } from '../../core/base/stored.ts'
import { useApp } from '../../core/profile/context.ts'
import { shownClub } from '../../core/teams/club-services.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { ErrorLine } from '../../shell/controls/field.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { IconButton } from '../widgets/icon-button.tsx'
import {
  type PhaseBridge,
  readBoardPrefs,
  readSavedBoard,
  readSavedSlots,
  type SavedBoard,
  type SaveOutcome,
} from './board-messages.ts'
import { withCutOff } from './cut-off-boards.ts'
import { whileStoring } from './drawing.ts'
import { EmbeddedApp, postToFrame } from './embedded-app.tsx'
import { type KeptWork, OfferKeptWork } from './kept-work.tsx'
import { attempt, postKnownInsets, useBoardFrameRelay, useLandscapeLock } from './native-shell.ts'

interface BoardFrameProps {
  /** The name under which the device keeps what is drawn here. */
  keptAs: string
  /** Null for a new one. */
  board: unknown
  title: string
  /** All boards of the exercise, which the app edits together; without them it edits only `board`. */
  fases?: PhaseBridge
  /** Gets the board if the app sends a single one; a list of boards goes to `fases.onSave`. */
  onSave: (saved: SavedBoard, title: string) => SaveOutcome
  onClose: () => void
}

/**
 * The board app over the planner. It stays open until the block has the drawing: if that is too large to be stored, the
 * coach can still reduce it.
 */
export function BoardFrame(props: BoardFrameProps) {
  return (
    <OfferKeptWork name={props.keptAs} where="esta pizarra" onClose={props.onClose}>
      {kept => <OpenBoard {...props} kept={kept} />}
    </OfferKeptWork>
  )
}

type OpenBoardProps = BoardFrameProps & { kept: KeptWork }

function OpenBoard({ fases: given, ...others }: OpenBoardProps) {
  // Keeps the first `fases`: the frame sends its boards back for those, even if another device changes the phases meanwhile.
  const [fases] = useState(given)
  const props = { ...others, fases }
  const frame = useRef<HTMLIFrameElement>(null)
  const latest = useLatest({ ...props, name: useApp().prefProf?.name ?? '' })
  const prefs = useBoardPrefs()
  const [waitsFor, waitFor] = useState<'content' | 'storing'>()
  const [refusal, setRefusal] = useState<string>()
  /** The outcome of the last save, for the `close` that may follow it. */
  const saving = useRef<SaveOutcome>(undefined)
  useLandscapeLock()
  useBoardFrameRelay(frame)

  async function answerReady() {
    saving.current = undefined
    postKnownInsets(frame)
    // The app can't be used until it has its content: a drawing on its blank board would replace the exercise's own.
    waitFor('content')
    const stored = await prefs.read()
    postToFrame(frame, {
      type: 'init',
      ...initOf(latest.current),
      ...(isRecord(stored) && { prefs: stored }),
    })
    waitFor(undefined)
  }

  async function save(message: StoredRecord) {
    const result = saveTo(props, message)
    if (!result) return
    saving.current = result
    setRefusal(undefined)
    waitFor('storing')
    const refused = await whileStoring(result)
    // In full screen the browser shows the frame alone, and not the refusal.
    if (refused && document.fullscreenElement === frame.current) attempt(() => document.exitFullscreen())
    if (refused) postToFrame(frame, { type: 'refused' })
    setRefusal(refused)
    waitFor(undefined)
  }

  async function close() {
    const result = saving.current
    saving.current = undefined
    if (await result) return
    props.kept.drop()
    latest.current.onClose()
  }

  function hear(message: StoredRecord) {
    if (message.type === 'ready') void answerReady()
    if (message.type === 'prefs') prefs.write(message.prefs)
    if (message.type === 'save') void save(message)
    if (message.type === 'close') void close()
  }

  return (
    <EmbeddedApp
      app="tesel"
      frame={frame}
      onKeep={work => props.kept.keep({ ...work, phases: fases?.phases })}
      waitsFor={waitsFor}
      onMessage={hear}
      onClose={props.onClose}
    >
      {refusal && (
        <div className="board-refusal">
          <ErrorLine>{refusal}</ErrorLine>
          <IconButton label="Cerrar el aviso" onClick={() => setRefusal(undefined)}>
            <Icon k="x" z={20} />
          </IconButton>
        </div>
      )}
    </EmbeddedApp>
  )
}

function initOf({ board, title, fases, name, kept }: OpenBoardProps & { name: string }): PlannerInit {
  const club = shownClub.getState().identity
  return {
    board,
    title: title || 'Pizarra',
    profile: { name, club: club?.name ?? '', crest: isDataImage(club?.logo) ? club.logo : '' },
    ...(fases && { fases: fases.list, max: fases.max, cur: fases.cur, fotos: fases.fotos }),
    ...(fases && kept.work && withCutOff(fases, kept.work)),
  }
}

/** Hands the message's board to `onSave`, or its list of boards to `fases.onSave`. Returns nothing if it has neither. */
function saveTo({ fases, onSave }: BoardFrameProps, message: StoredRecord): SaveOutcome | undefined {
  const title = textOf(message.title)
  if (Array.isArray(message.fases)) return fases?.onSave(readSavedSlots(message.fases), title)
  const saved = readSavedBoard(message)
  return saved && onSave(saved, title)
}

/** The planner stores the board app's preferences. If they couldn't be read, they aren't overwritten. */
function useBoardPrefs() {
  const { store, dataPath } = useApp()
  const [doc] = useState(() => store.doc(`${dataPath()}/opts/tesel`))
  const wasRead = useRef(false)
  return {
    async read(): Promise<unknown> {
      const snapshot = await doc.get().catch(() => undefined)
      if (snapshot) wasRead.current = true
      return snapshot?.data()
    },
    write(prefs: unknown): void {
      if (wasRead.current && isRecord(prefs)) doc.set(readBoardPrefs(prefs)).catch(() => {})
    },
  }
}
