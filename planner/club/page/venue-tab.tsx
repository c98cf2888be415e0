import { useState } from 'react'
import { selectText } from '../../../common/select-text.ts'
import './venue-tab.css'
import type { ClubInfoKey } from '../../core/teams/club-sections.ts'
import { pitchSurfaces } from '../../core/teams/team-model.ts'
import { SectionCard } from '../../shell/controls/section.tsx'
import { SwitchRow } from '../../shell/controls/switch.tsx'
import { InlineEditZone } from '../../shell/dialogs/edit-guard.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { clubDraftInfo, type DraftInfo, updateDraftInfo, useDraftInfo } from '../base/club-draft.ts'
import { clubTabAction, saveWithUndo } from '../base/club-saving.ts'
import { focusLast } from '../base/focus-last.ts'
import { LinkButton } from '../controls/buttons.tsx'
import { useCardCloser } from '../controls/entry-card.tsx'
import { ChipField, FieldRow } from '../controls/form.tsx'
import { AddressField } from './address-field.tsx'
import { openMapSearch } from './address-lookup.ts'
import { type AddressSuggestion, joinFilled, venueQuery } from './addresses.ts'
import { InfoField } from './info-field.tsx'
import { ClubOverrideBadge } from './override-badge.tsx'
import { formatPitchMeasures } from './pitch-measures.ts'
import { PracticeFieldList } from './practice-fields.tsx'
import { StadiumMap } from './stadium-map.tsx'

const VENUE_KEYS = ['en', 'ed', 'ec', 'ep', 'el', 'es', 'em', 'eg'] as const

const changeInfo = (fields: DraftInfo) => updateDraftInfo(info => Object.assign(info, fields))

/** Where the club plays and trains. */
export function VenueTab() {
  return (
    <div className="club-form">
      <SectionCard t="Estadio y sede" cls="venue" badge={<ClubOverrideBadge sections={['est', 'cam']} />}>
        <Stadium />
        <Headquarters />
      </SectionCard>
      <PracticeFieldList />
    </div>
  )
}

/** Lets some of the draft's texts be edited in place. "Cancel" restores them, and so does "undo" after they were saved. */
function useInfoZone(keys: readonly ClubInfoKey[]) {
  const [activo, setActive] = useState(false)
  useCardCloser(activo, () => setActive(false))
  const values = () => JSON.stringify(Object.fromEntries(keys.map(key => [key, clubDraftInfo()[key] ?? ''])))
  const restaurar = (before: string) => changeInfo(JSON.parse(before))
  function alCerrar(before?: string) {
    setActive(false)
    if (!before) return
    // An undo puts back only what was typed here: another device may have changed the other fields by then.
    const typed = Object.entries(JSON.parse(before)).filter(
      ([key, text]) => text !== (clubDraftInfo()[key as 'en'] ?? ''),
    )
    saveWithUndo(clubTabAction('inst', () => changeInfo(Object.fromEntries(typed))))
  }
  return { zone: { activo, values, restaurar, alCerrar }, open: () => setActive(true) }
}

function Stadium() {
  const info = useDraftInfo()
  const { zone, open } = useInfoZone(VENUE_KEYS)
  // While the address is typed the map waits: it must not be looked up at every key.
  const [settledQuery, setSettledQuery] = useState('')
  const settle = () => setSettledQuery(venueQuery(clubDraftInfo()))

  function edit() {
    settle()
    open()
    if (!info.en) focusLast('.stadium [name=en]')
  }

  return (
    <div className="stadium">
      <InlineEditZone {...zone} ok="Guardar estadio" tambien=".stadium-map">
        {zone.activo ? <StadiumForm onAddress={settle} /> : <StadiumSummary info={info} onEdit={edit} />}
      </InlineEditZone>
      <StadiumMap q={zone.activo ? settledQuery : venueQuery(info)} stored={info.el} />
    </div>
  )
}

function StadiumSummary({
  info: { en, ed, ec, ep, es, em, eg },
  onEdit,
}: {
  info: Readonly<DraftInfo>
  onEdit: () => void
}) {
  const address = joinFilled([ed, joinFilled([ep, ec], ' ')], ' · ')
  const facts = [
    ['Superficie', es || '—'],
    ['Medidas (m)', em || '—'],
    ['Zona para porteros', eg ? 'Sí' : 'No'],
  ]
  return (
    <div>
      <button
        type="button"
        className="stadium-summary"
        aria-label="Rellenar los datos del estadio"
        onClick={onEdit}
      >
        <span>
          <b>{en || (address ? 'Estadio o campo principal' : 'Pulsa aquí para añadir el estadio')}</b>
          <span className="club-hint">
            {address || 'Escribe su nombre y su dirección: aparecerán el mapa, la superficie y las medidas.'}
          </span>
        </span>
        <Icon k="lp" z={20} />
      </button>
      {address && (
        <dl className="stadium-facts">
          {facts.map(([label, value]) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      )}
    </div>
  )
}

/** `onAddress` is called when the address is worth looking up. */
function StadiumForm({ onAddress }: { onAddress: () => void }) {
  const info = useDraftInfo()
  function pick({ ed, ec, ep, ll, n }: AddressSuggestion) {
    changeInfo({ ed, ec, ep, el: ll, en: info.en || n })
    onAddress()
  }
  return (
    <div className="club-form">
      <h4>Dónde está</h4>
      <InfoField k="en" label="Estadio o campo principal" placeholder="Nombre del estadio" maxLength={60} />
      <AddressField
        k="ed"
        label="Dirección"
        placeholder="Calle y número"
        town={info.ec}
        onPick={pick}
        onBlur={onAddress}
      />
      <FieldRow>
        <InfoField k="ec" label="Ciudad" placeholder="Ej. Bilbao" maxLength={60} onBlur={onAddress} />
        <InfoField
          k="ep"
          label="Código postal"
          placeholder="Ej. 48001"
          maxLength={10}
          inputMode="numeric"
          onFocus={selectText}
          onBlur={onAddress}
        />
      </FieldRow>
      <h4>Cómo es</h4>
      <ChipField
        label="Superficie"
        options={pitchSurfaces}
        value={info.es ?? ''}
        onChange={es => changeInfo({ es })}
      />
      <InfoField
        k="em"
        label="Medidas (metros)"
        placeholder="Ej. 100 x 60"
        maxLength={8}
        inputMode="numeric"
        autoComplete="off"
        onFocus={selectText}
        format={formatPitchMeasures}
      />
      <SwitchRow
        titulo="Zona para porteros"
        on={!!info.eg}
        onClick={() => changeInfo({ eg: info.eg ? '' : '1' })}
      />
    </div>
  )
}

function Headquarters() {
  const { sd = '' } = useDraftInfo()
  const { zone, open } = useInfoZone(['sd'])
  // The field must not vanish as its last letter is deleted.
  const [focused, setFocused] = useState(false)

  function add() {
    open()
    focusLast('.second-seat [name=sd]')
  }
  function remove() {
    changeInfo({ sd: '' })
    setFocused(false)
    zone.alCerrar()
  }

  return (
    <div className="second-seat">
      {sd || zone.activo || focused ? (
        <InlineEditZone {...zone} ok="Guardar sede">
          <AddressField
            k="sd"
            label="Sede o ciudad deportiva (si es otra dirección)"
            placeholder="Calle, número, ciudad"
            onPick={({ ed, ec, ep }) => changeInfo({ sd: joinFilled([ed, ec, ep], ', ') })}
            onFocus={() => setFocused(!zone.activo)}
            onBlur={() => setFocused(false)}
          />
          <div className="second-seat-links">
            {sd && <LinkButton onClick={() => openMapSearch(sd)}>Ver sede en Google Maps</LinkButton>}
            <LinkButton onClick={remove}>Quitar sede</LinkButton>
          </div>
        </InlineEditZone>
      ) : (
        <LinkButton onClick={add}>+ Añadir sede (si es otra dirección)</LinkButton>
      )}
    </div>
  )
}
