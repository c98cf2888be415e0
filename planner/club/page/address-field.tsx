import { type ComponentProps, useEffect, useRef, useState } from 'react'
import './address-field.css'
import { glide } from '../../shell/base/screen.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { suggestAddresses } from './address-lookup.ts'
import { type AddressSuggestion, joinFilled } from './addresses.ts'
import { InfoField } from './info-field.tsx'

const TYPING_PAUSE_MS = 450
const SHORTEST_ADDRESS = 3

interface AddressFieldProps extends ComponentProps<typeof InfoField> {
  /** Narrows the search. */
  town?: string | undefined
  onPick: (suggestion: AddressSuggestion) => void
}

/** An address of the club, with suggestions while it is typed. */
export function AddressField({ town, onPick, ...field }: AddressFieldProps) {
  const box = useRef<HTMLDivElement>(null)
  const [query, setQuery] = useState('')
  const answer = useSuggestions(query)

  // Closes the suggestions as soon as something else is pressed or has the focus.
  useEffect(() => {
    if (!query) return
    const listeners = new AbortController()
    const leave = ({ target }: Event) => box.current!.contains(target as Node) || setQuery('')
    for (const type of ['focusin', 'click'])
      document.addEventListener(type, leave, { capture: true, signal: listeners.signal })
    return () => listeners.abort()
  }, [query])

  const isOpen = !!answer
  useEffect(() => {
    if (isOpen) box.current!.scrollIntoView({ block: 'nearest', behavior: glide() })
  }, [isOpen])

  function pick(suggestion: AddressSuggestion) {
    setQuery('')
    onPick(suggestion)
  }

  return (
    <div ref={box} className="address-field">
      <InfoField
        {...field}
        maxLength={120}
        autoComplete="off"
        enterKeyHint="search"
        onTyped={text => setQuery(text.trim().length < SHORTEST_ADDRESS ? '' : joinFilled([text, town], ' '))}
      />
      {answer && (
        <div className="address-suggestions">
          {answer.list.map(suggestion => (
            // The field keeps the focus: leaving it would look up half an address.
            <button
              key={suggestion.t}
              type="button"
              onMouseDown={event => event.preventDefault()}
              onClick={() => pick(suggestion)}
            >
              <Icon k="pn" z={19} />
              {suggestion.t}
            </button>
          ))}
          {answer.list.length ? <small>© OpenStreetMap</small> : <p role="status">{answer.message}</p>}
        </div>
      )}
    </div>
  )
}

interface Suggestions {
  readonly list: readonly AddressSuggestion[]
  /** Stands in place of an empty list. */
  readonly message: string
}

/** The answer to the latest query. Until it comes, the previous answer stays. */
function useSuggestions(query: string): Suggestions | undefined {
  const [answer, setAnswer] = useState<Suggestions>()
  useEffect(() => {
    if (!query) return setAnswer(undefined)
    let isLatest = true
    const timer = setTimeout(async () => {
      const next = await suggestAddresses(query).then(
        list => ({ list, message: 'Sin sugerencias. Prueba con más datos.' }),
        () => ({
          list: [],
          message:
            'No se ha podido conectar con el buscador de direcciones. Puedes escribir la dirección, ciudad y código a mano y pulsar Aceptar.',
        }),
      )
      if (isLatest) setAnswer(next)
    }, TYPING_PAUSE_MS)
    return () => {
      isLatest = false
      clearTimeout(timer)
    }
  }, [query])
  return answer
}
