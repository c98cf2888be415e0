import './picture-stage.css'
import { classes } from '../../shell/base/classes.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { BoardImagePanel } from '../panels/board-image-panel.tsx'
import type { BlockProps } from '../widgets/block-props.ts'
import { IconButton } from '../widgets/icon-button.tsx'
import { slotsOf } from '../widgets/phases.ts'
import { SwipeCarousel } from '../widgets/swipe-carousel.tsx'
import { keepFocus } from './keyboard-mode.ts'
import type { Page } from './pages.ts'
import { ZoomableImage } from './zoomable-image.tsx'

interface PictureStageProps extends BlockProps {
  pages: readonly Page[]
  /** The page that shows. */
  i: number
  onGo: (page: number) => void
  onDraw: (n: number) => void
  /** Called with the shown picture's height, divided by its width. */
  onRatio: (ratio: number) => void
}

/** The pages of the full-screen view. A page without a picture offers to make one. */
export function PictureStage({ pages, i, onGo, onDraw, onRatio, ...props }: PictureStageProps) {
  const slides = pages.map(({ id, name, img }, n) => ({
    key: id,
    node: img ? (
      <ZoomableImage src={img} alt={name || 'Pizarra del ejercicio'} activa={n === i} onRatio={onRatio} />
    ) : (
      <div className="picture-stage-empty">
        <BoardImagePanel {...props} n={n} onDraw={onDraw} />
      </div>
    ),
  }))
  const isEditable = !props.ro && pages[i]!.img && slotsOf(props.b)[i]?.board

  return (
    <div className="picture-stage">
      <SwipeCarousel i={i} onGo={onGo} slides={slides} />
      {i > 0 && (
        <IconButton
          className="previous"
          label="Imagen anterior"
          onMouseDown={keepFocus}
          onClick={() => onGo(i - 1)}
        >
          <Icon k="cl" z={24} />
        </IconButton>
      )}
      {i < pages.length - 1 && (
        <IconButton
          className="next"
          label="Imagen siguiente"
          onMouseDown={keepFocus}
          onClick={() => onGo(i + 1)}
        >
          <Icon k="cr" z={24} />
        </IconButton>
      )}
      {isEditable && (
        <IconButton
          className="edit"
          label="Editar la pizarra en Tesel"
          title="Editar en Tesel"
          onClick={() => onDraw(i)}
        >
          <Icon k="lp" z={20} />
        </IconButton>
      )}
      {pages.length > 1 && (
        <div className="picture-stage-dots" aria-hidden="true">
          {pages.map(({ id }, n) => (
            <i key={id} className={classes(n === i && 'on')} />
          ))}
        </div>
      )}
    </div>
  )
}
