import { type ComponentProps, useState } from 'react'
import type { ClubInfoKey } from '../../core/teams/club-sections.ts'
import { TextField } from '../../shell/controls/field.tsx'
import { updateDraftInfo, useDraftInfo } from '../base/club-draft.ts'

interface InfoFieldProps extends Omit<ComponentProps<typeof TextField>, 'value' | 'onChange'> {
  k: ClubInfoKey
  /** Formats what is typed. */
  format?: (typed: string, previous: string) => string
  onTyped?: (text: string) => void
}

/** The parts of the address. Typing in one deletes the map position (`el`), which belongs to the address picked before. */
const ADDRESS_KEYS: readonly ClubInfoKey[] = ['ed', 'ec', 'ep']

/** A field for one of the texts in the edited club's info. */
export function InfoField({ k, format, onTyped, ...field }: InfoFieldProps) {
  const value = useDraftInfo()[k] ?? ''
  // What is typed while a phone's keyboard is still composing a word. If `format` changed it, the keyboard would repeat it.
  const [unfinished, setUnfinished] = useState<string>()
  function type(typed: string) {
    const text = format?.(typed, value) ?? typed
    updateDraftInfo(info => {
      info[k] = text
      if (ADDRESS_KEYS.includes(k)) info.el = ''
    })
    onTyped?.(text)
  }
  return (
    <TextField
      {...field}
      name={k}
      value={unfinished ?? value}
      onCompositionEnd={() => setUnfinished(undefined)}
      onChange={({ target, nativeEvent }) => {
        setUnfinished(format && (nativeEvent as InputEvent).isComposing ? target.value : undefined)
        type(target.value)
      }}
    />
  )
}
