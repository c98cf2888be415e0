import { useState } from 'react'
import './trash-page.css'
import { counted } from '../../core/base/text.ts'
import { useExerciseStore } from '../../core/exercises/exercise-store.ts'
import type { ListKind } from '../../core/folders/folder-tree.ts'
import { DAYS_IN_TRASH, daysLeftInTrash, type Trashable } from '../../core/lists/trash.ts'
import { useApp } from '../../core/profile/context.ts'
import { useSessionStore } from '../../core/sessions/session-store.ts'
import { useSecondPress } from '../../shell/base/use-second-press.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ErrorLine } from '../../shell/controls/field.tsx'
import { EmptyBox } from '../../shell/controls/placeholders.tsx'
import { CollapsibleSection, SectionCard } from '../../shell/controls/section.tsx'
import { useUnreadText } from '../../shell/display/unread.ts'
import { SettingsHeader } from '../../shell/settings/settings-header.tsx'
import { deleteForGood, emptyTrash, restoreItem } from './trash-actions.ts'

export function TrashPage() {
  const { store, dataPath } = useApp()
  const trash = { tr: useSessionStore(state => state.trash), ex: useExerciseStore(state => state.trash) }
  const areLoaded = [useSessionStore(state => state.loaded), useExerciseStore(state => state.loaded)]
  const unreadText = useUnreadText()
  const [error, setError] = useState('')
  const rows = useSecondPress()
  const everything = useSecondPress()

  function attempt(work: Promise<void>, failure: string) {
    work.then(
      () => setError(''),
      () => setError(failure),
    )
  }
  const empty = () => attempt(emptyTrash(store, dataPath()), 'No se pudo vaciar la papelera.')

  const section = (kind: ListKind, title: string) =>
    trash[kind].length > 0 && (
      <CollapsibleSection cls="kcard" t={title}>
        <ul className="trash-rows">
          {lastDeletedFirst(trash[kind]).map(item => (
            <TrashRow
              key={item.id}
              item={item}
              isArmed={rows.armed === `${kind}:${item.id}`}
              onRestore={() =>
                attempt(restoreItem(store, dataPath(), kind, item.id), 'No se pudo restaurar.')
              }
              onDelete={() =>
                rows.press(`${kind}:${item.id}`, () =>
                  attempt(deleteForGood(store, dataPath(), kind, item.id), 'No se pudo eliminar.'),
                )
              }
            />
          ))}
        </ul>
      </CollapsibleSection>
    )

  return (
    <>
      <SettingsHeader t="Papelera" />
      <div className="settings-page">
        <SectionCard cls="trash-intro">
          <p>
            Lo que eliminas se guarda aquí {DAYS_IN_TRASH} días y después se borra del todo. Desde aquí puedes
            restaurarlo.
          </p>
          {trash.tr.length || trash.ex.length ? (
            <Button
              peligro
              tipo={everything.armed ? 'acento' : 'secundario'}
              onClick={() => everything.press('all', empty)}
            >
              {everything.armed ? '¿Seguro? Se borra todo' : 'Vaciar papelera'}
            </Button>
          ) : (
            areLoaded.every(Boolean) && <EmptyBox k="tr">{unreadText ?? 'La papelera está vacía.'}</EmptyBox>
          )}
          <ErrorLine>{error}</ErrorLine>
        </SectionCard>
        {section('tr', 'Entrenamientos')}
        {section('ex', 'Ejercicios')}
      </div>
    </>
  )
}

type TrashItem = Trashable & { readonly id: string; readonly name: string }

function lastDeletedFirst(items: readonly TrashItem[]): TrashItem[] {
  return items.toSorted((a, b) => (b.delAt ?? 0) - (a.delAt ?? 0))
}

interface TrashRowProps {
  item: TrashItem
  isArmed: boolean
  onRestore: () => void
  onDelete: () => void
}

function TrashRow({ item, isArmed, onRestore, onDelete }: TrashRowProps) {
  return (
    <li className="trash-row">
      <div>
        <b>{item.name || 'Sin nombre'}</b>
        <small>Se borra del todo en {counted(daysLeftInTrash(item), 'día', 'días')}</small>
      </div>
      <Button tipo="contorno" onClick={onRestore}>
        Restaurar
      </Button>
      <Button peligro tipo={isArmed ? 'acento' : 'secundario'} onClick={onDelete}>
        {isArmed ? '¿Seguro?' : 'Eliminar'}
      </Button>
    </li>
  )
}
