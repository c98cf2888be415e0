import { useState } from 'react'
import './kit-list.css'
import type { Kit } from '../../core/teams/team-model.ts'
import { SectionCard } from '../../shell/controls/section.tsx'
import { LinkButton, RemoveButton } from '../controls/buttons.tsx'
import { withEntry } from '../controls/entries.ts'
import { KitEditor } from './kit-editor.tsx'
import { KitFigure } from './kit-picture.tsx'
import { defaultKit, kitName, MAX_KITS, shownKits, storedKitName } from './kits.ts'

interface KitListProps {
  kits: readonly Kit[]
  onChange: (kits: Kit[], isTyping?: boolean) => void
}

/** A team's kits, the main one first. */
export function KitList({ kits: stored, onChange }: KitListProps) {
  const [editedIndex, setEditedIndex] = useState<number>()
  const kits = shownKits(stored)

  function add() {
    // The first kit is only a default one until now: it is stored before a second kit is added.
    if (!stored.length) onChange([...kits])
    setEditedIndex(kits.length)
  }

  return (
    <SectionCard cls="kit-list">
      {kits.map((kit, i) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a kit is identified by its index
        <div key={i} className="kit-card">
          <button type="button" aria-label="Editar equipación" onClick={() => setEditedIndex(i)}>
            <KitFigure k={kit} w={82} />
          </button>
          <KitName
            name={kitName(kit, i)}
            onChange={typed => onChange(kits.with(i, { ...kit, n: storedKitName(typed, i) }), true)}
          />
          <div>
            <LinkButton aria-label="Editar equipación" onClick={() => setEditedIndex(i)}>
              Editar
            </LinkButton>
            {i > 0 && (
              <RemoveButton label="Quitar equipación" onRemove={() => onChange(kits.toSpliced(i, 1))} />
            )}
          </div>
        </div>
      ))}
      {kits.length < MAX_KITS && (
        <button type="button" className="kit-add" aria-label="Añadir equipación" onClick={add}>
          <b>+</b>
          Añadir
          <br />
          equipación
        </button>
      )}
      {editedIndex !== undefined && (
        <KitEditor
          opened={kits[editedIndex] ?? defaultKit()}
          position={editedIndex}
          onClose={kit => {
            if (kit) onChange(withEntry(kits, editedIndex, kit))
            setEditedIndex(undefined)
          }}
        />
      )}
    </SectionCard>
  )
}

/** While it is typed in, an empty field stays empty instead of showing the default name. */
function KitName({ name, onChange }: { name: string; onChange: (typed: string) => void }) {
  const [typed, setTyped] = useState<string>()
  return (
    <input
      className="field-input"
      aria-label="Nombre de la equipación"
      maxLength={20}
      value={typed ?? name}
      onChange={({ target }) => {
        setTyped(target.value)
        onChange(target.value)
      }}
      onBlur={() => setTyped(undefined)}
    />
  )
}
