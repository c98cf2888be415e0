import { type ComponentProps, useState } from 'react'
import { isCoarse } from '../../../shell/base/screen.ts'

interface AutoValueInputProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  value: string
  /** Stands in the field while `value` is empty. */
  auto: string
  onChange: (value: string) => void
}

/** A press on the automatic text begins to edit it. A press beside it empties the field, for another text. */
export function AutoValueInput({ value, auto, onChange, ...input }: AutoValueInputProps) {
  /** What has become of the automatic text since the field was entered. */
  const [autoText, setAutoText] = useState<'kept' | 'cleared'>()
  return (
    <input
      data-corr="1"
      autoComplete="off"
      {...input}
      value={value || (autoText === 'cleared' ? '' : auto)}
      onPointerDown={event => {
        if (value || autoText || input.disabled) return
        setAutoText(isClickOnText(event.currentTarget, event.clientX) ? 'kept' : 'cleared')
      }}
      // A touch that turns into scrolling doesn't enter the field, so no `onBlur` would reset the text.
      onPointerCancel={event => event.currentTarget !== document.activeElement && setAutoText(undefined)}
      onChange={event => {
        if (!event.target.value) setAutoText('cleared')
        onChange(event.target.value)
      }}
      onBlur={() => setAutoText(undefined)}
    />
  )
}

function isClickOnText(field: HTMLInputElement, clientX: number): boolean {
  const ruler = document.createElement('canvas').getContext('2d')
  if (!ruler) return false
  const style = getComputedStyle(field)
  const pixels = (length: string) => Number.parseFloat(length) || 0
  ruler.font = `${style.fontStyle} ${style.fontWeight} ${style.fontSize} ${style.fontFamily}`
  const width = ruler.measureText(field.value).width + pixels(style.letterSpacing) * field.value.length

  const box = field.getBoundingClientRect()
  const x = (clientX - box.left) / (box.width / field.offsetWidth || 1)
  const start = pixels(style.borderLeftWidth) + pixels(style.paddingLeft) - field.scrollLeft
  return x <= start + width + (isCoarse() ? 18 : 10)
}
