import { Dumbbell, ImageOff } from 'lucide'
import './exercise-cards.css'
import { topCategories } from '../../core/blocks/catalogues.ts'
import { partBarClass } from '../../shell/display/part-bar.ts'
import { SvgIcon } from '../../shell/pictures/icons.tsx'
import { CardIcon, CardName, Categories, ComplexMark, Marked, SavedAt } from '../cards/card-parts.tsx'
import { CardTools } from '../cards/card-tools.tsx'
import type { CardLook } from '../cards/item-card.tsx'
import { relativeTime } from '../cards/relative-time.ts'
import type { ListedExercise } from './listed-exercises.ts'
import type { Column } from './table-header.tsx'

export const EXERCISE_CARD: CardLook<ListedExercise> = { className: 'exercise-card', Body: ExerciseCard }
export const EXERCISE_ROW: CardLook<ListedExercise> = { className: 'exercise-row tfila', Body: ExerciseRow }

export const EXERCISE_COLUMNS: readonly Column[] = [
  { cell: 'cell-name', label: 'Nombre', key: 'name' },
  { cell: 'cell-minutes', label: 'Min', key: 'dur' },
  { cell: 'cell-categories', label: 'Categorías' },
  { cell: 'cell-materials', label: 'Materiales' },
  { cell: 'cell-saved', label: 'Modificado', key: 'mod' },
]

interface Props {
  item: ListedExercise
}

function ExerciseCard({ item }: Props) {
  return (
    <>
      <Thumbnail item={item} />
      <CardIcon item={item} icon={Dumbbell} />
      <Heading item={item} />
      <Categories cats={item.cats} />
      <CardTools item={item} />
    </>
  )
}

function ExerciseRow({ item }: Props) {
  return (
    <>
      <Thumbnail item={item} />
      <CardIcon item={item} icon={Dumbbell} />
      <Heading item={item} />
      <p className="cell-minutes">{item.dur || '—'}</p>
      <p className="card-line cell-categories">
        <Marked>{topCategories(item.cats).join(', ') || '—'}</Marked>
      </p>
      <p className="card-line cell-materials">
        <Marked>{item.mats.join(' · ') || '—'}</Marked>
      </p>
      <p className="card-line cell-saved">
        <SavedAt time={item.savedAt} />
      </p>
      <CardTools item={item} />
    </>
  )
}

function Thumbnail({ item: { th, type } }: Props) {
  return (
    <div className={`card-thumb ${partBarClass[type]}`}>
      {th ? (
        <img src={th} alt="Pizarra" loading="lazy" decoding="async" draggable={false} />
      ) : (
        <SvgIcon d={ImageOff} />
      )}
    </div>
  )
}

function Heading({ item }: Props) {
  const meta = [item.dur && `${item.dur} min`, item.savedAt && relativeTime(item.savedAt)]
    .filter(Boolean)
    .join(' · ')
  return (
    <div className="exercise-heading">
      <CardName item={item}>
        {item.cx && item.type !== 'fisico' && (
          <ComplexMark title="Ejercicio complejo: varias fases" label="Complejo" />
        )}
      </CardName>
      {meta && <p className="card-line">{meta}</p>}
    </div>
  )
}
