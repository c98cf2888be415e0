import './swatches.css'

interface SwatchesProps {
  colours: readonly string[]
  current: string
  onPick: (colour: string) => void
}

/** Colours to choose from, each named by its code. */
export function Swatches({ colours, current, onPick }: SwatchesProps) {
  return (
    <div className="swatches">
      {colours.map(colour => (
        <button
          key={colour}
          type="button"
          className="swatch"
          style={{ background: colour }}
          aria-label={colour}
          aria-pressed={colour.toUpperCase() === current.toUpperCase()}
          onClick={() => onPick(colour)}
        />
      ))}
    </div>
  )
}
