import { useState } from 'react'
import './exercise-sync-dialog.css'
import { libraryNameOf } from '../../core/blocks/shared-fields.ts'
import { daysText } from '../../core/sessions/session-store.ts'
import { useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { CheckBox } from '../../shell/controls/check-box.tsx'
import { ErrorLine } from '../../shell/controls/field.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { popWarning } from '../../shell/dialogs/toast.ts'
import type { EditorHost } from './editor-host.ts'
import {
  type SessionUse,
  type SyncItem,
  USES_UNKNOWN,
  updateLibrary,
  updateSessions,
  withUses,
} from './library-sync.ts'

interface ExerciseSyncDialogProps {
  host: EditorHost
  items: readonly SyncItem[]
  /** Step 1 asks about the library, step 2 about the sessions. */
  step: 1 | 2
  /** The change was made in the library itself. */
  lib?: boolean
  /** The id of the session in which the exercises were changed: it is left out of the question. */
  exclude?: string
  /** Gets what the library has taken over or, with `lib`, what was sent to sessions. */
  onUpdated?: (items: readonly SyncItem[]) => void
  onDone: () => void
  /** If given, this is called instead of `onDone` when the dialog is closed without a choice. */
  onCancel?: () => void
  /** Leaves the editor without saving; only given if the question is asked on the way out. */
  onDiscard?: () => void
}

/** Asks where a changed exercise is to go: into the library, and from there into other sessions. */
export function ExerciseSyncDialog(props: ExerciseSyncDialogProps) {
  const { host, items, step, lib, exclude, onUpdated, onDone, onCancel = onDone, onDiscard } = props
  const { store, tree } = host
  const [used, setUsed] = useState(step === 2 ? items : undefined)
  const libraryTicks = useTicks<SyncItem>(item => !item.differs)
  const sessionTicks = useTicks<SessionUse>(use => !use.differs)
  const isChosen = used ? used.some(({ sess }) => sess.some(sessionTicks.has)) : items.some(libraryTicks.has)
  const { busy, error, run } = useTask()
  const attempt = (work: () => Promise<void>) => () => run(work, () => 'No se pudo actualizar.')

  async function toLibrary() {
    const chosen = items.filter(libraryTicks.has)
    const [elsewhere, saved] = await Promise.all([
      withUses(store, tree, chosen, exclude).catch(() => undefined),
      updateLibrary(store, tree, chosen),
    ])
    const isSaved = ({ xid }: SyncItem) => saved.has(xid)
    onUpdated?.(chosen.filter(isSaved))
    // The library is updated, even if it couldn't be found out which sessions use its exercises.
    if (!elsewhere) popWarning(USES_UNKNOWN)
    warnOfKept(chosen.filter(item => !isSaved(item)).map(({ nn }) => nn))
    // The sessions get the exercise as the library now has it, but under the name that it has in this session.
    const asInLibrary = ({ b, ...item }: SyncItem) => ({
      ...item,
      b: { ...saved.get(item.xid)!, name: b.name },
    })
    const updated = elsewhere?.filter(isSaved).map(asInLibrary)
    if (updated?.length) setUsed(updated)
    else onDone()
  }

  async function toSessions() {
    const chosen = (used ?? []).map(item => ({ ...item, sess: item.sess.filter(sessionTicks.has) }))
    const kept = await updateSessions(store, tree, chosen)
    warnOfKept(kept.map(({ tname }) => tname))
    if (lib) onUpdated?.(chosen)
    onDone()
  }

  return (
    <Modal onClose={onCancel} fixed={busy}>
      {used ? (
        <SessionChoice items={used} lib={lib} ticks={sessionTicks} />
      ) : (
        <LibraryChoice items={items} ticks={libraryTicks} />
      )}
      <ErrorLine>{error}</ErrorLine>
      <div className="nmbtns">
        <Button tipo="acento" disabled={busy || !isChosen} onClick={attempt(used ? toSessions : toLibrary)}>
          {busy ? 'Actualizando…' : used ? 'Actualizar' : 'Sí, actualizar'}
        </Button>
        <Button disabled={busy} onClick={onDone}>
          {used ? 'Ahora no' : 'No, solo esta sesión'}
        </Button>
        {onDiscard && !used && (
          <Button disabled={busy} onClick={onDiscard}>
            Descartar
          </Button>
        )}
      </div>
    </Modal>
  )
}

/** Names what was left alone, because another device has changed it while the question was open. */
function warnOfKept(names: readonly string[]): void {
  if (names.length) popWarning(`Sin tocar, porque ha cambiado mientras tanto: ${names.join(', ')}.`)
}

const OF_DIFFERING = ' Los «distintos» solo se sustituyen si los marcas.'

function LibraryChoice({ items, ticks }: { items: readonly SyncItem[]; ticks: Ticks<SyncItem> }) {
  return (
    <>
      <h3>¿Aplicar también en Ejercicios?</h3>
      <p className="svm">
        Has modificado ejercicios de esta sesión que también están en el apartado Ejercicios. ¿Quieres
        actualizarlos allí también?
        {items.some(item => item.differs) && OF_DIFFERING}
      </p>
      <div className="exercise-sync-group">
        {items.map(item => (
          <CheckBox key={item.b.id} checked={ticks.has(item)} onChange={on => ticks.set([item], on)}>
            <b>{item.nn}</b>
            {formerName(item)}
            {item.differs && ' (distinto)'}
            {/* Two blocks of the same exercise can only be told apart by their texts. */}
            {items.some(other => other !== item && other.xid === item.xid) && <small>{item.b.text}</small>}
          </CheckBox>
        ))}
      </div>
    </>
  )
}

/** The old name of a renamed exercise, which it still has in the library or the sessions. */
function formerName({ b, was }: SyncItem): string {
  const name = libraryNameOf(was)
  return name === libraryNameOf(b) ? '' : ` (ahora «${name}»)`
}

interface SessionChoiceProps {
  items: readonly SyncItem[]
  lib: boolean | undefined
  ticks: Ticks<SessionUse>
}

function SessionChoice({ items, lib, ticks }: SessionChoiceProps) {
  return (
    <>
      <h3>¿Actualizar también en las sesiones?</h3>
      <p className="svm">
        {lib
          ? 'Este ejercicio está en sesiones de entrenamiento. Elige en cuáles quieres aplicar los cambios.'
          : 'Estos ejercicios también están en otras sesiones. Elige en cuáles quieres aplicar los cambios.'}
        {items.some(({ sess }) => sess.some(use => use.differs)) && OF_DIFFERING}
      </p>
      {items.map(item => (
        <fieldset key={item.b.id} className="exercise-sync-group">
          <legend>{item.nn + formerName(item)}</legend>
          <AllSessions uses={item.sess} ticks={ticks} />
          <div className="exercise-sync-uses">
            {item.sess.map(use => (
              <CheckBox
                key={`${use.tid}/${use.bid}`}
                checked={ticks.has(use)}
                onChange={on => ticks.set([use], on)}
              >
                {use.tname}
                {use.differs && ' (distinto)'}
                <small>{daysText(use.tid)}</small>
              </CheckBox>
            ))}
          </div>
        </fieldset>
      ))}
    </>
  )
}

/** One box for all sessions. It leaves out those whose exercise differs, unless all of them do. */
function AllSessions({ uses, ticks }: { uses: readonly SessionUse[]; ticks: Ticks<SessionUse> }) {
  const alike = uses.filter(use => !use.differs)
  const all = alike.length ? alike : uses
  return (
    <CheckBox checked={all.every(ticks.has)} onChange={on => ticks.set(all, on)}>
      {all.length === uses.length ? 'Todas las sesiones' : 'Todas menos las distintas'}
    </CheckBox>
  )
}

interface Ticks<T> {
  has(thing: T): boolean
  set(things: readonly T[], on: boolean): void
}

function useTicks<T>(isTickedAtFirst: (thing: T) => boolean): Ticks<T> {
  const [chosen, setChosen] = useState<ReadonlyMap<T, boolean>>(new Map())
  return {
    has: thing => chosen.get(thing) ?? isTickedAtFirst(thing),
    set: (things, on) => setChosen(new Map([...chosen, ...things.map(thing => [thing, on] as const)])),
  }
}
