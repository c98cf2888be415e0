import { type KeyboardEvent, type PointerEvent, useEffect, useRef, useState } from 'react'
import './colour-picker.css'
import { selectText } from '../../../common/select-text.ts'
import { HSV_SLIDERS, hexToRgb, inkColor, rgbOfHex, rgbToHex } from '../../core/base/colour.ts'
import { teamColors } from '../../core/teams/team-model.ts'
import { Button } from '../../shell/controls/button.tsx'
import { TextField } from '../../shell/controls/field.tsx'
import { DialogHeader } from '../../shell/dialogs/dialog-header.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { type Hsv, hexOf, hsvOf, sliderMax, sliderValueAfter, sliderValueAt } from './colours.ts'
import { Swatches } from './swatches.tsx'

interface ColourPickerProps {
  title: string
  /** The colour that is to be changed. */
  orig: string
  /** The crest's colours. */
  pal: readonly string[]
  /** Gets the chosen colour as #RRGGBB, or nothing if the coach cancels. */
  onClose: (colour?: string) => void
}

export function ColourPicker({ title, orig, pal, onClose }: ColourPickerProps) {
  const before = hexToRgb(orig) ?? rgbOfHex(teamColors[0])
  const [hsv, setHsv] = useState(() => hsvOf(before))
  const colour = hexOf(hsv)

  function take(text: string) {
    const channels = hexToRgb(text)
    if (channels) setHsv(hsvOf(channels, hsv.h))
  }
  function applyOnEnter(event: KeyboardEvent) {
    if (event.key !== 'Enter' || event.target instanceof HTMLButtonElement) return
    event.preventDefault()
    onClose(colour)
  }

  return (
    <Modal cls="colour-picker" onClose={() => onClose()}>
      <DialogHeader title={title} onClose={onClose} />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it hears Enter for the controls inside */}
      <div onKeyDown={applyOnEnter}>
        <div className="colour-picker-previews">
          <Preview label="Antes" colour={rgbToHex(...before)} />
          <Preview label="Nuevo" colour={colour} />
        </div>
        {pal.length > 0 && (
          <>
            <h4>Del escudo</h4>
            <Swatches colours={pal} current={colour} onPick={take} />
          </>
        )}
        <h4>Ajuste fino</h4>
        {(['h', 's', 'v'] as const).map(slider => (
          <Slider
            key={slider}
            slider={slider}
            hsv={hsv}
            onChange={value => setHsv({ ...hsv, [slider]: value })}
          />
        ))}
        <CodeFields colour={colour} onColour={take} />
      </div>
      <div className="nmbtns">
        <Button tipo="acento" onClick={() => onClose(colour)}>
          Aplicar
        </Button>
        <Button onClick={() => onClose()}>Cancelar</Button>
      </div>
    </Modal>
  )
}

function Preview({ label, colour }: { label: string; colour: string }) {
  return <span style={{ background: colour, color: inkColor(colour) }}>{label}</span>
}

function Slider({
  slider,
  hsv,
  onChange,
}: {
  slider: keyof Hsv
  hsv: Hsv
  onChange: (value: number) => void
}) {
  const track = useRef<HTMLDivElement>(null)
  // When the colour picker opens, the brightness has the focus.
  useEffect(() => {
    if (slider === 'v') track.current!.focus({ preventScroll: true })
  }, [slider])
  const value = hsv[slider]
  const max = sliderMax(slider)
  const stopValues = slider === 'h' ? [0, 60, 120, 180, 240, 300, 360] : [0, 100]
  const stops = stopValues.map(at =>
    hexOf(slider === 'h' ? { h: at, s: 100, v: 100 } : { ...hsv, [slider]: at }),
  )

  function follow({ currentTarget, clientX, pointerId }: PointerEvent) {
    if (!currentTarget.hasPointerCapture(pointerId)) return
    const { left, width } = currentTarget.getBoundingClientRect()
    onChange(sliderValueAt(slider, (clientX - left) / width))
  }
  function step(event: KeyboardEvent) {
    const next = sliderValueAfter(slider, value, event)
    if (next === undefined) return
    event.preventDefault()
    onChange(next)
  }

  return (
    <div className="colour-slider">
      <span>{HSV_SLIDERS[slider]}</span>
      <div
        ref={track}
        role="slider"
        tabIndex={0}
        aria-label={HSV_SLIDERS[slider]}
        aria-valuemin={0}
        aria-valuemax={max}
        aria-valuenow={Math.round(value)}
        onPointerDown={event => {
          event.currentTarget.setPointerCapture(event.pointerId)
          follow(event)
        }}
        onPointerMove={follow}
        onKeyDown={step}
      >
        <span style={{ background: `linear-gradient(to right, ${stops.join()})` }} />
        <i style={{ left: `${(100 * value) / max}%`, background: hexOf(hsv) }} />
      </div>
      <b>{`${Math.round(value)}${slider === 'h' ? '°' : '%'}`}</b>
    </div>
  )
}

const CHANNELS = ['Rojo', 'Verde', 'Azul'] as const

/** A typed code changes the colour as soon as it is valid. A field that loses the focus shows the present colour again. */
function CodeFields({ colour, onColour }: { colour: string; onColour: (text: string) => void }) {
  const [typed, setTyped] = useState<{ hex?: string; rgb?: readonly string[] }>({})
  const rgb = typed.rgb ?? rgbOfHex(colour).map(String)

  /** Doesn't add a missing "#" to the field: phone keyboards may not notice what a page adds, and type in front of it. */
  function typeHex(text: string) {
    setTyped({ hex: text })
    onColour(text.startsWith('#') ? text : `#${text}`)
  }
  function typeChannel(channel: number, text: string) {
    const next = rgb.with(channel, text.replace(/\D/g, ''))
    setTyped({ rgb: next })
    if (next.every(Boolean)) onColour(rgbToHex(Number(next[0]), Number(next[1]), Number(next[2])))
  }

  return (
    <div className="colour-picker-codes">
      <TextField
        label="HEX"
        value={typed.hex ?? colour}
        maxLength={7}
        spellCheck={false}
        autoComplete="off"
        autoCapitalize="characters"
        onChange={event => typeHex(event.target.value)}
        onFocus={selectText}
        onBlur={() => setTyped({})}
      />
      <fieldset>
        <legend>RGB</legend>
        {CHANNELS.map((label, channel) => (
          <input
            key={label}
            className="field-input"
            aria-label={label}
            value={rgb[channel]}
            maxLength={3}
            inputMode="numeric"
            autoComplete="off"
            onChange={event => typeChannel(channel, event.target.value)}
            onFocus={selectText}
            onBlur={() => setTyped({})}
          />
        ))}
      </fieldset>
    </div>
  )
}
