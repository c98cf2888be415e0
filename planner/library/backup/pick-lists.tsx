import { type ReactNode, useDeferredValue, useMemo, useState } from 'react'
import { foldText } from '../../../common/text.ts'
import { groupBy } from '../../core/base/group-by.ts'
import { type BlockType, blockTypeLabels, blockTypes } from '../../core/blocks/catalogues.ts'
import { type LibraryExercise, useExerciseStore } from '../../core/exercises/exercise-store.ts'
import { foldedGroups, saveFoldedGroups } from '../../core/lists/block-groups.ts'
import { type ListSort, type Sortable, sortItems } from '../../core/lists/sorting.ts'
import { type SavedSession, useSessionStore } from '../../core/sessions/session-store.ts'
import { formatDateDMY, todayIso } from '../../core/time/dates.ts'
import { classes } from '../../shell/base/classes.ts'
import { EmptyBox } from '../../shell/controls/placeholders.tsx'
import { partBarClass } from '../../shell/display/part-bar.ts'
import { useBackupStore } from '../../shell/views/backup-picker.ts'
import { chainOfFolder, folderOfSession } from '../filing/chains.ts'
import { GroupHeader, PartSwatch } from '../folders/group-header.tsx'
import { sessionDates } from '../previews/session-dates.ts'
import { ExercisePickCard, SessionPickCard } from './pick-cards.tsx'

interface PickListProps {
  chosen: ReadonlySet<string>
  isGrid: boolean
  onToggle: (id: string) => void
}

export function PickSessions({ chosen, isGrid, onToggle }: PickListProps) {
  const sessions = useDatedSessions()
  const sort = useSessionStore(state => state.sort.tr)
  const { found, isSearching } = useSearch(sessions, sort, sessionText)
  if (!found.length && isSearching)
    return <EmptyBox k="pf">Ningún entrenamiento coincide con la búsqueda.</EmptyBox>
  if (!found.length)
    return (
      <EmptyBox k="pf">
        Aún no tienes entrenamientos. Pulsa "Nuevo Entrenamiento" para crear el primero.
      </EmptyBox>
    )
  return (
    <Cards isGrid={isGrid}>
      {found.map(it => (
        <SessionPickCard key={it.id} it={it} isChosen={chosen.has(it.id)} onToggle={onToggle} />
      ))}
    </Cards>
  )
}

export function PickExercises({ chosen, isGrid, onToggle }: PickListProps) {
  const exercises = useExerciseStore(state => state.exs)
  const sort = useExerciseStore(state => state.sort.ex)
  const isComing = useExerciseStore(({ loaded, isUnread }) => !loaded || isUnread === 'arriving')
  const { found, isSearching } = useSearch(exercises, sort, exerciseText)
  const [folded, setFolded] = useState(foldedGroups)
  if (!found.length && isSearching)
    return <EmptyBox k="pf">Ningún ejercicio coincide con la búsqueda.</EmptyBox>
  if (!found.length && isComing) return <EmptyBox k="pf">Descargando…</EmptyBox>
  if (!found.length)
    return (
      <EmptyBox k="pf">Aún no tienes ejercicios. Pulsa "Nuevo Ejercicio" para crear el primero.</EmptyBox>
    )

  function fold(type: BlockType) {
    const next = { ...folded, [type]: !folded[type] }
    setFolded(next)
    saveFoldedGroups(next)
  }

  return blockTypes.map(type => {
    const group = found.filter(exercise => exercise.type === type)
    if (!group.length) return null
    const isOpen = isSearching || !folded[type]
    return (
      <section key={type} className={partBarClass[type]}>
        <GroupHeader count={group.length} isOpen={isOpen} onToggle={() => fold(type)}>
          <PartSwatch /> {blockTypeLabels[type]}
        </GroupHeader>
        {isOpen && (
          <Cards isGrid={isGrid}>
            {group.map(it => (
              <ExercisePickCard key={it.id} it={it} isChosen={chosen.has(it.id)} onToggle={onToggle} />
            ))}
          </Cards>
        )}
      </section>
    )
  })
}

function Cards({ isGrid, children }: { isGrid: boolean; children: ReactNode }) {
  return <div className={classes('backup-cards', isGrid && 'backup-cards-grid')}>{children}</div>
}

/** The sessions with the team and day that their list shows. */
function useDatedSessions(): SavedSession[] {
  const sessions = useSessionStore(state => state.saved)
  const places = useSessionStore(state => state.places)
  return useMemo(() => {
    const placesOf = groupBy(places, place => place.tid)
    return sessions.map(session => {
      const chain = chainOfFolder(folderOfSession(session.id))
      return { ...session, ...sessionDates(placesOf.get(session.id) ?? [], chain, todayIso()) }
    })
  }, [sessions, places])
}

/** The items, in their list's order, whose text holds every word of the frame's search box. */
function useSearch<T extends Sortable>(items: readonly T[], sort: ListSort, textsOf: (item: T) => string[]) {
  const query = useDeferredValue(useBackupStore(state => state.q))
  const entries = useMemo(
    () => sortItems(sort, items).map(item => ({ item, text: foldText(textsOf(item).join(' ')) })),
    [items, sort, textsOf],
  )
  const words = foldText(query).split(/\s+/).filter(Boolean)
  const found = entries.filter(({ text }) => words.every(word => text.includes(word))).map(({ item }) => item)
  return { found, isSearching: words.length > 0 }
}

function sessionText({ name, tag, team, cats, date }: SavedSession): string[] {
  return [name, tag, team, ...cats, formatDateDMY(date), date]
}

function exerciseText({ name, tag, type, cats, mats }: LibraryExercise): string[] {
  return [name, tag, blockTypeLabels[type], ...cats, ...mats]
}
