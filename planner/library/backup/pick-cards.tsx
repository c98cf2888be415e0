import { type CSSProperties, memo, type ReactNode, useState } from 'react'
import { counted } from '../../core/base/text.ts'
import { blockTypeLabels, topCategories } from '../../core/blocks/catalogues.ts'
import type { LibraryExercise } from '../../core/exercises/exercise-store.ts'
import type { ListKind } from '../../core/folders/folder-tree.ts'
import type { SavedSession } from '../../core/sessions/session-store.ts'
import { formatDateDMY } from '../../core/time/dates.ts'
import { IconButton } from '../../editing/widgets/icon-button.tsx'
import { classes } from '../../shell/base/classes.ts'
import { Badge } from '../../shell/controls/badge.tsx'
import { CheckBox } from '../../shell/controls/check-box.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { ExercisePreview } from '../previews/exercise-preview.tsx'
import { SessionPreview } from '../previews/session-preview.tsx'

interface PickCardProps<T> {
  it: T
  isChosen: boolean
  onToggle: (id: string) => void
}

export const SessionPickCard = memo((props: PickCardProps<SavedSession>) => {
  const { it } = props
  const parts = (['calentamiento', 'principal', 'calma'] as const)
    .filter(type => it.types[type])
    .map(type => `${it.types[type]} ${blockTypeLabels[type].toLowerCase()}`)
  return (
    <BackupPickCard
      {...props}
      kind="tr"
      colour={it.ccol}
      preview={close => <SessionPreview it={it} onClose={close} />}
    >
      <span className="backup-card-text">
        <b>{it.name || 'Entrenamiento'}</b>
        <Line entries={[formatDateDMY(it.date), it.team].filter(Boolean)} separator=" · " />
        <span className="backup-card-chips">
          <Badge>{counted(it.count, 'ejercicio', 'ejercicios')}</Badge>
          <Badge>{it.total} min</Badge>
          <Badge>Porteros: {it.gk}</Badge>
          <Badge>Auxiliares: {it.aux}</Badge>
          <Badge>Materiales: {it.mats}</Badge>
          {it.tag && <Badge tono="accent">{it.tag}</Badge>}
        </span>
        <Line entries={parts} />
        <Line label="Categorías: " entries={topCategories(it.cats)} />
      </span>
    </BackupPickCard>
  )
})

export const ExercisePickCard = memo((props: PickCardProps<LibraryExercise>) => {
  const { it } = props
  return (
    <BackupPickCard {...props} kind="ex" preview={close => <ExercisePreview it={it} onClose={close} />}>
      <span className="backup-card-picture">{it.th && <img src={it.th} alt="Pizarra" loading="lazy" />}</span>
      <span className="backup-card-text">
        <b>{it.name || 'Ejercicio'}</b>
        <span className="backup-card-chips">
          <Badge>{it.dur} min</Badge>
          {it.tag && <Badge tono="accent">{it.tag}</Badge>}
        </span>
        <Line label="Categorías: " entries={topCategories(it.cats)} />
        <Line label="Materiales: " entries={it.mats} />
      </span>
    </BackupPickCard>
  )
})

interface BackupPickCardProps extends PickCardProps<{ readonly id: string }> {
  kind: ListKind
  colour?: string
  preview: (close: () => void) => ReactNode
  children: ReactNode
}

/** The whole card is the label of its check box, except for the preview button. */
function BackupPickCard({ it, kind, isChosen, onToggle, colour, preview, children }: BackupPickCardProps) {
  const [isPreviewed, setIsPreviewed] = useState(false)
  return (
    <div
      className={classes('backup-card bsel', isChosen && 'on')}
      data-a="bkpk"
      data-w={kind}
      data-id={it.id}
      style={colour ? ({ '--card-colour': colour } as CSSProperties) : undefined}
    >
      <CheckBox checked={isChosen} onChange={() => onToggle(it.id)}>
        {children}
      </CheckBox>
      <IconButton label="Vista previa" onClick={() => setIsPreviewed(true)}>
        <Icon k="ey" z={22} />
      </IconButton>
      {isPreviewed && preview(() => setIsPreviewed(false))}
    </div>
  )
}

function Line({
  label = '',
  entries,
  separator = ', ',
}: {
  label?: string
  entries: readonly string[]
  separator?: string
}) {
  return entries.length > 0 && <small>{label + entries.join(separator)}</small>
}
