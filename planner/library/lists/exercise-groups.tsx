import { useState } from 'react'
import './exercise-groups.css'
import { blockTypeLabels, blockTypes } from '../../core/blocks/catalogues.ts'
import { useExerciseStore } from '../../core/exercises/exercise-store.ts'
import { foldedGroups, saveFoldedGroups } from '../../core/lists/block-groups.ts'
import type { SortedList } from '../../core/lists/sorting.ts'
import { useMedia } from '../../shell/base/use-media.ts'
import { partBarClass } from '../../shell/display/part-bar.ts'
import { Marked } from '../cards/card-parts.tsx'
import { ItemCards } from '../cards/item-card.tsx'
import { GroupHeader, PartSwatch } from '../folders/group-header.tsx'
import { EXERCISE_CARD, EXERCISE_COLUMNS, EXERCISE_ROW } from './exercise-cards.tsx'
import type { ListedExercise } from './listed-exercises.ts'
import { TableHeader } from './table-header.tsx'

/** A group for each part of a session; an exercise dragged onto another group changes its part. A search opens all. */
export function ExerciseGroups({
  exercises,
  isSearching,
}: {
  exercises: readonly ListedExercise[]
  isSearching: boolean
}) {
  const [folded, setFolded] = useState(foldedGroups)
  let cards = 0
  return blockTypes.map(type => {
    const own = exercises.filter(exercise => exercise.type === type)
    const isOpen = isSearching || !folded[type]
    const above = cards
    if (isOpen) cards += own.length
    const toggle = () => {
      const next = { ...folded, [type]: !folded[type] }
      saveFoldedGroups(next)
      setFolded(next)
    }
    return (
      <section key={type} className={`part-group kg list-width ${partBarClass[type]}`} data-bt={type}>
        {own.length ? (
          <GroupHeader count={own.length} isOpen={isOpen} onToggle={toggle}>
            <PartSwatch />
            <span>
              <Marked>{blockTypeLabels[type]}</Marked>
            </span>
          </GroupHeader>
        ) : (
          <h3 className="group-header part-group-empty">
            <PartSwatch />
            {blockTypeLabels[type]}
          </h3>
        )}
        <p className="part-group-drop">
          <PartSwatch />
          Suelta aquí para meterlo en esta parte
        </p>
        {isOpen && own.length > 0 && <Exercises exercises={own} list="ex" above={above} />}
      </section>
    )
  })
}

interface ExercisesProps {
  exercises: readonly ListedExercise[]
  list: SortedList
  /** How many cards stand above these. */
  above?: number
}

/** Shows exercises as a grid, a table or a column of cards: as the coach has chosen, if the window is wide enough. */
export function Exercises({ exercises, list, above }: ExercisesProps) {
  const wantsGrid = useExerciseStore(state => state.xv === 'grid')
  const isGrid = useMedia('(min-width: 720px)') && wantsGrid
  const isTable = useMedia('(min-width: 761px)') && !isGrid
  if (isTable)
    return (
      <div className="kgb card-table exercise-table">
        <TableHeader list={list} columns={EXERCISE_COLUMNS} />
        <ItemCards items={exercises} look={EXERCISE_ROW} above={above} />
      </div>
    )
  return (
    <div className={isGrid ? 'kgb card-tiles exg' : 'kgb card-stack'}>
      <ItemCards items={exercises} look={EXERCISE_CARD} above={above} />
    </div>
  )
}
