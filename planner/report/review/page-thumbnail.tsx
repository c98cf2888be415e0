import '../../editing/widgets/phase-stage.css'
import './page-thumbnail.css'
import { classes } from '../../shell/base/classes.ts'

interface PageThumbnailProps {
  img: string
  label: string
  on: boolean
  /** The text of this picture has proposed changes that the coach hasn't decided on yet. */
  isPending?: boolean
  onClick: () => void
}

/** Chooses one of the pictures of an exercise under review. */
export function PageThumbnail({ img, label, on, isPending, onClick }: PageThumbnailProps) {
  return (
    <button
      type="button"
      className={classes('phase-thumb', 'review-thumbnail', on && 'on')}
      aria-label={isPending ? `${label}, con cambios por decidir` : label}
      aria-pressed={on}
      onClick={onClick}
    >
      <span className="phase-thumb-picture">{img ? <img src={img} alt="" /> : 'Sin imagen'}</span>
      <span className="phase-thumb-label">{label}</span>
      {isPending && <span className="review-thumbnail-dot" />}
    </button>
  )
}
