import './phase-stage.css'
import { classes } from '../../shell/base/classes.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { Pressable } from './icon-button.tsx'
import { type Slide, SwipeCarousel } from './swipe-carousel.tsx'

interface Paging {
  /** The index of the slide that is shown. */
  i: number
  onGo: (index: number) => void
}

/** The large view of a complex exercise: its pictures in a carousel, between two arrows. */
export function PhaseStage({ i, onGo, slides }: Paging & { slides: readonly (Slide & { label: string })[] }) {
  const arrow = (step: number, label: string) => (
    <Pressable
      className="phase-stage-arrow"
      label={label}
      title={slides[i + step]?.label}
      disabled={!slides[i + step]}
      onPress={() => onGo(i + step)}
    >
      <Icon k={step < 0 ? 'cl' : 'cr'} z={22} />
    </Pressable>
  )
  return (
    <div className="phase-stage">
      {arrow(-1, 'Fase anterior')}
      <SwipeCarousel i={i} onGo={onGo} slides={slides} />
      {arrow(1, 'Fase siguiente')}
    </div>
  )
}

/** A dot for each slide. */
export function PhaseDots({ i, onGo, labels }: Paging & { labels: readonly string[] }) {
  return (
    <span className="phase-dots">
      {labels.map((label, index) => (
        <Pressable
          key={label}
          className={classes('phase-dot', index === i && 'on')}
          label={label}
          aria-pressed={index === i}
          onPress={() => onGo(index)}
        />
      ))}
    </span>
  )
}
