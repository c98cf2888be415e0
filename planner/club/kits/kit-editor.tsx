import { useState } from 'react'
import './kit-editor.css'
import '../controls/form.css'
import { stableJson } from '../../core/base/stable-json.ts'
import { type Kit, kitPatterns } from '../../core/teams/team-model.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { shownClubIdentity } from '../base/shown-club.ts'
import { ColourPicker } from '../controls/colour-picker.tsx'
import { clubPalette } from '../controls/colours.ts'
import { useCardCloser } from '../controls/entry-card.tsx'
import type { KitColour } from './kit-photo.ts'
import { KitPhotoField } from './kit-photo-field.tsx'
import { KitFigure, KitShirt } from './kit-picture.tsx'
import { KIT_COLOUR_LABELS, kitName, normalizeClubKit } from './kits.ts'

interface KitEditorProps {
  opened: Kit
  position: number
  /** Gets the kit when it is to be stored. */
  onClose: (kit?: Kit) => void
}

export function KitEditor({ opened, position, onClose }: KitEditorProps) {
  const [kit, setKit] = useState(opened)
  const [picking, setPicking] = useState<KitColour>()
  const change = (fields: Partial<Kit>) => setKit(shown => ({ ...shown, ...fields }))
  const isChanged = () => stableJson(kit) !== stableJson(opened)
  const accept = () => onClose(normalizeClubKit(kit))
  // The editor knows its kit by its position. As an open card, it keeps changes from other devices out of the list until it
  // closes. If the page is rebuilt because the coach got other rights, the changes made so far are saved.
  useCardCloser(true, () => (isChanged() ? accept() : onClose()))

  const colourRow = (part: KitColour, label: string) => (
    <button type="button" className="kit-row" onClick={() => setPicking(part)}>
      <span className="swatch" style={{ background: kit[part] }} />
      <span>
        {label}
        <small className="colour-code">{kit[part].toUpperCase()}</small>
      </span>
    </button>
  )

  return (
    <>
      <Modal cls="kit-editor" avisa={isChanged} onClose={() => onClose()}>
        <h3>Equipación · {kitName(kit, position)}</h3>
        <div className="kit-editor-body">
          <figure>
            <KitFigure k={kit} w={92} />
          </figure>
          <div>
            <h4>Camiseta</h4>
            {colourRow('c1', KIT_COLOUR_LABELS.c1)}
            <PatternChooser kit={kit} onPick={p => change({ p })} />
            {kit.p && colourRow('c2', KIT_COLOUR_LABELS.c2)}
            <h4>Pantalón y medias</h4>
            {colourRow('sh', 'Pantalón')}
            {colourRow('so', 'Medias')}
          </div>
        </div>
        <KitPhotoField kit={kit} onChange={change} />
        <div className="nmbtns">
          <Button tipo="acento" onClick={accept}>
            Listo
          </Button>
          <Button onClick={() => onClose()}>Cancelar</Button>
        </div>
      </Modal>
      {picking && (
        <ColourPicker
          title={KIT_COLOUR_LABELS[picking]}
          orig={kit[picking]}
          pal={clubPalette(shownClubIdentity())}
          onClose={colour => {
            if (colour) change({ [picking]: colour.toLowerCase() })
            setPicking(undefined)
          }}
        />
      )}
    </>
  )
}

function PatternChooser({ kit: { c1, p, c2 }, onPick }: { kit: Kit; onPick: (pattern: string) => void }) {
  const [open, setOpen] = useState(false)
  return (
    <>
      <button type="button" className="kit-row" aria-expanded={open} onClick={() => setOpen(!open)}>
        <KitShirt c1={c1} p={p} c2={c2} w={28} />
        <span>
          Estampado
          <small>{kitPatterns.find(({ key }) => key === p)?.label}</small>
        </span>
        <Icon k="cd" z={20} cls="kit-row-chevron" />
      </button>
      {open && (
        <div className="kit-patterns">
          {kitPatterns.map(({ key, label }) => (
            <button
              key={key}
              type="button"
              title={label}
              aria-pressed={key === p}
              onClick={() => onPick(key)}
            >
              <KitShirt c1={c1} p={key} c2={c2} w={52} />
              {label}
            </button>
          ))}
        </div>
      )}
    </>
  )
}
