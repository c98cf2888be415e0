import { selectText } from '../../../common/select-text.ts'
import './practice-fields.css'
import type { PracticeField } from '../../core/teams/club-sections.ts'
import { pitchSurfaces } from '../../core/teams/team-model.ts'
import { TextField } from '../../shell/controls/field.tsx'
import { SectionCard } from '../../shell/controls/section.tsx'
import { SwitchRow } from '../../shell/controls/switch.tsx'
import { updateDraftInfo, useDraftInfo } from '../base/club-draft.ts'
import { clubTabAction, saveWithUndo } from '../base/club-saving.ts'
import { MAX_PRACTICE_FIELDS } from '../base/documents.ts'
import { LinkButton, RemoveButton } from '../controls/buttons.tsx'
import { withEntry, withoutChange } from '../controls/entries.ts'
import { useEditedIndex, useEntryCard } from '../controls/entry-card.tsx'
import { ChipField } from '../controls/form.tsx'
import { joinFilled } from './addresses.ts'
import { formatPitchMeasures } from './pitch-measures.ts'

const NEW_FIELD: PracticeField = { n: '', s: '', m: '', gk: false }

function changeFields(change: (fields: PracticeField[]) => PracticeField[]): void {
  updateDraftInfo(info => {
    info.cp = change(info.cp ?? [])
  })
}

/** The fields that a timetable can choose from. */
export function PracticeFieldList() {
  const { cp: fields = [] } = useDraftInfo()
  const [editedIndex, setEditedIndex] = useEditedIndex(fields)
  const isAdding = editedIndex === fields.length

  function close(position: number, after?: PracticeField) {
    setEditedIndex()
    if (!after) return
    const change = { position, before: fields[position], after }
    changeFields(list => withEntry(list, position, after))
    saveWithUndo(clubTabAction('inst', () => changeFields(list => withoutChange(list, change))))
  }
  function remove(position: number) {
    setEditedIndex()
    changeFields(list => list.toSpliced(position, 1))
  }

  return (
    <SectionCard t="Campos de entrenamiento" cls="practice-fields">
      {(isAdding ? [...fields, NEW_FIELD] : fields).map((field, i) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a field is identified by its index
        <div key={i}>
          {i === editedIndex ? (
            <PracticeFieldCard opened={field} onClose={after => close(i, after)} onRemove={() => remove(i)} />
          ) : (
            <div className="practice-field">
              <i>{i + 1}</i>
              <p>
                <b>{field.n}</b>
                <span className="club-hint">{describe(field)}</span>
              </p>
              <LinkButton aria-label="Editar campo" onClick={() => setEditedIndex(i)}>
                Editar
              </LinkButton>
              <RemoveButton label="Quitar campo" onRemove={() => remove(i)} />
            </div>
          )}
        </div>
      ))}
      {!fields.length && !isAdding && <p className="club-hint">Aún no has añadido ningún campo.</p>}
      {fields.length + Number(isAdding) < MAX_PRACTICE_FIELDS && (
        <LinkButton onClick={() => setEditedIndex(fields.length)}>+ Añadir campo de entrenamiento</LinkButton>
      )}
    </SectionCard>
  )
}

function describe({ s, m, gk }: PracticeField): string {
  return joinFilled([s, m && `${m} m`, gk && 'Zona de porteros'], ' · ') || 'Sin más datos'
}

interface PracticeFieldCardProps {
  opened: PracticeField
  onClose: (accepted?: PracticeField) => void
  onRemove: () => void
}

function PracticeFieldCard({ opened, onClose, onRemove }: PracticeFieldCardProps) {
  const { entry, change, zona, nameField, buttons } = useEntryCard({
    opened,
    ok: 'Guardar campo',
    nameMissing: 'Escribe el nombre del campo',
    onClose,
  })
  return (
    <div ref={zona} className="club-form">
      <TextField
        ref={nameField}
        label="Nombre"
        placeholder="Ej. Campo 2"
        maxLength={40}
        value={entry.n}
        onChange={event => change({ n: event.target.value })}
      />
      <ChipField label="Superficie" options={pitchSurfaces} value={entry.s} onChange={s => change({ s })} />
      <TextField
        label="Medidas (metros)"
        placeholder="Ej. 100 x 60"
        maxLength={8}
        inputMode="numeric"
        autoComplete="off"
        onFocus={selectText}
        value={entry.m}
        onChange={event => change({ m: formatPitchMeasures(event.target.value, entry.m) })}
      />
      <SwitchRow
        titulo="Zona para porteros"
        sub="Hay una zona reservada para el trabajo específico"
        on={entry.gk}
        onClick={() => change({ gk: !entry.gk })}
      />
      <LinkButton onClick={onRemove}>Quitar campo</LinkButton>
      {buttons}
    </div>
  )
}
