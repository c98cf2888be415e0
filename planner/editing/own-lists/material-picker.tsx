import { type DOMAttributes, useMemo, useState } from 'react'
import './material-picker.css'
import { countMaterialUse } from '../../core/lists/ui-options.ts'
import { classes } from '../../shell/base/classes.ts'
import { useHold } from '../../shell/base/use-hold.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { MaterialIcon } from '../../shell/pictures/material-icon.tsx'
import { addUnits, unitsOf } from './block-materials.ts'
import type { ListDialogProps } from './dialog-props.ts'
import { firstSection, materialOffer, OWN_SECTION } from './material-offer.ts'
import type { OwnMaterial } from './own-lists.ts'
import { EditMaterialDialog, NewMaterialDialog } from './own-material-dialogs.tsx'

const EDIT_PRESS = { ms: 550, slack: 8 }

/** Adds materials to a Block, one unit with each tap. The forms for the coach's own materials open in its place. */
export function MaterialPicker({ b, setB, mapAll, L, onClose }: ListDialogProps) {
  const [folded, setFolded] = useState<readonly string[]>([])
  const [form, setForm] = useState<'new' | OwnMaterial>()
  const hold = useHold(EDIT_PRESS.slack, EDIT_PRESS.ms)
  const offer = useMemo(() => materialOffer(b.type, L.own), [b.type, L.own])
  // Not sorted again at each tap: the next tap on the same spot has to find the same material.
  const first = useMemo(() => firstSection(offer), [offer])

  function addUnit(name: string) {
    countMaterialUse(name)
    setB(block => addUnits(block, name, 1))
  }

  function tile(name: string) {
    const own = offer.own.find(material => material.name === name)
    return (
      <MaterialTile
        key={name}
        name={name}
        units={unitsOf(b, name)}
        onAdd={() => addUnit(name)}
        onTake={() => setB(block => addUnits(block, name, -1))}
        press={own && hold(() => setForm(own))}
      />
    )
  }

  const formProps = { offer, L, onClose: () => setForm(undefined) }
  if (form === 'new') return <NewMaterialDialog {...formProps} onAdded={addUnit} />
  if (form) return <EditMaterialDialog {...formProps} material={form} mapAll={mapAll} />

  return (
    <Modal onClose={onClose} cls="material-picker">
      <h3>Añadir material</h3>
      <p className="svm">
        Toca un material para sumar una unidad; con el − quitas una. Mantén pulsado uno propio para editarlo.
      </p>
      {[first, ...offer.sections].map(({ key, title, names }) => {
        const isOpen = !folded.includes(key)
        return (
          <section key={key}>
            <button
              type="button"
              className="material-section-title"
              aria-expanded={isOpen}
              onClick={() => setFolded(isOpen ? [...folded, key] : folded.filter(other => other !== key))}
            >
              {title}
              <Icon k="cd" z={20} />
            </button>
            {isOpen && (
              <div className="material-tiles">
                {names.map(tile)}
                {key === OWN_SECTION && (
                  <button type="button" className="material-tile other" onClick={() => setForm('new')}>
                    <Icon k="pl" z={26} />
                    Añadir otro
                  </button>
                )}
              </div>
            )}
          </section>
        )
      })}
      <Button tipo="acento" onClick={onClose}>
        Listo
      </Button>
    </Modal>
  )
}

interface MaterialTileProps {
  name: string
  units: number
  onAdd: () => void
  onTake: () => void
  press: DOMAttributes<HTMLElement> | undefined
}

function MaterialTile({ name, units, onAdd, onTake, press }: MaterialTileProps) {
  return (
    <div className="material-cell">
      <button
        type="button"
        className={classes('material-tile', units > 0 && 'on')}
        onClick={onAdd}
        {...press}
      >
        <MaterialIcon n={name} z={30} />
        {name}
        {units > 0 && <b className="material-units">{units}</b>}
      </button>
      {units > 0 && (
        <button
          type="button"
          className="material-take"
          aria-label={`Quitar una unidad de ${name}`}
          onClick={onTake}
        >
          <Icon k="mn" z={24} />
        </button>
      )}
    </div>
  )
}
