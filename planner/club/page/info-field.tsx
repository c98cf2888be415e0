import type { ComponentProps } from 'react'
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
  function type(typed: string) {
    const text = format?.(typed, value) ?? typed
    updateDraftInfo(info => {
      info[k] = text
      if (ADDRESS_KEYS.includes(k)) info.el = ''
    })
    onTyped?.(text)
  }
  return <TextField {...field} name={k} value={value} onChange={event => type(event.target.value)} />
}
