import { useState } from 'react'
import './categories-dialog.css'
import { classes } from '../../shell/base/classes.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { IconButton } from '../widgets/icon-button.tsx'
import {
  categoryEntry,
  notOffered,
  offeredCategories,
  tick,
  tickedSubcategories,
  toggleCategory,
  untick,
  withTicked,
} from './block-categories.ts'
import type { ListDialogProps } from './dialog-props.ts'
import { NewName, type Typed } from './new-name.tsx'
import { findName, withCategory, withoutCategory, withoutSubcategory, withSubcategory } from './own-lists.ts'

/** Ticks the categories of a Block. Field exercises may have categories of the coach's own. */
export function CategoriesDialog(props: ListDialogProps) {
  const { b, setB, L, onClose } = props
  const [open, setOpen] = useState<string>()
  const [typed, setTyped] = useState('')
  const offered = offeredCategories(b, L.own)
  // Categories that aren't on offer any more stay in the open dialog even if unticked: they can be ticked again.
  const [past] = useState(() => notOffered(offered, b))
  const isPhysical = b.type === 'fisico'

  function add(name: string) {
    const existing = findName([...offered.keys()], name)
    if (!existing) L.change(lists => withCategory(lists, name))
    setB(block => tick(block, existing ?? name))
  }

  return (
    <Modal onClose={onClose} avisa={() => !!typed.trim()} cls="categories-dialog">
      <h3>Categorías</h3>
      <p className="svm">
        {isPhysical
          ? 'Marca el tipo de trabajo o ábrelo y marca la zona del cuerpo. En la etiqueta solo sale el tipo.'
          : 'Marca la categoría general o abre y marca las subcategorías. En la etiqueta solo sale la categoría.'}
      </p>
      <ul className="categories">
        {[...withTicked(offered, [...past, ...b.cats])].map(([category, subs]) => {
          const isOpen = category === open
          const ticked = tickedSubcategories(b, category).length
          return (
            <li key={category}>
              <div className="category-row">
                <Tick
                  name={category}
                  on={b.cats.includes(category)}
                  onClick={() => setB(block => toggleCategory(block, category))}
                />
                <button
                  type="button"
                  className="category-name"
                  aria-expanded={isOpen}
                  onClick={() => setOpen(isOpen ? undefined : category)}
                >
                  <b>
                    {category}
                    {ticked > 0 && <sup>{ticked}</sup>}
                  </b>
                  <Icon k="cd" z={20} />
                </button>
              </div>
              {isOpen && <Subcategories {...props} {...{ category, subs, typed, setTyped }} />}
            </li>
          )
        })}
      </ul>
      {!isPhysical && (
        <div>
          <NewName
            opener="＋ Añadir categoría"
            heading="Añadir categoría"
            placeholder="Nombre de la categoría"
            onAdd={add}
            {...{ typed, setTyped }}
          />
        </div>
      )}
      <Button tipo="acento" onClick={onClose}>
        Listo
      </Button>
    </Modal>
  )
}

interface SubcategoriesProps extends ListDialogProps, Typed {
  category: string
  subs: readonly string[]
}

function Subcategories({ b, setB, mapAll, L, category, subs, typed, setTyped }: SubcategoriesProps) {
  const mayChange = b.type !== 'fisico'

  function add(name: string) {
    const existing = findName(offeredCategories(b, L.own).get(category) ?? [], name)
    if (!existing) L.change(lists => withSubcategory(lists, category, name))
    setB(block => tick(block, category, existing ?? name))
  }

  function remove(sub: string) {
    L.change(lists => withoutSubcategory(lists, category, sub))
    mapAll(block => untick(block, category, sub))
  }

  function removeCategory() {
    L.change(lists => withoutCategory(lists, category))
    mapAll(block => untick(block, category))
  }

  return (
    <div className="subcategories">
      {subs.map(sub => {
        const toggle = () => setB(block => toggleCategory(block, category, sub))
        return (
          <div key={sub} className="category-row">
            <Tick name={sub} on={b.cats.includes(categoryEntry(category, sub))} onClick={toggle} />
            <button type="button" className="category-name" tabIndex={-1} onClick={toggle}>
              {sub}
            </button>
            {mayChange && L.own.subs.get(category)?.includes(sub) && (
              <IconButton label={`Eliminar ${sub}`} onClick={() => remove(sub)}>
                <Icon k="tr" z={19} />
              </IconButton>
            )}
          </div>
        )
      })}
      {mayChange && (
        <NewName
          opener="＋ Añadir subcategoría"
          placeholder="Nombre de la subcategoría"
          onAdd={add}
          {...{ typed, setTyped }}
        />
      )}
      {mayChange && L.own.cats.includes(category) && (
        <button type="button" className="category-action danger" onClick={removeCategory}>
          <Icon k="tr" z={19} />
          Eliminar la categoría «{category}»
        </button>
      )}
    </div>
  )
}

function Tick({ name, on, onClick }: { name: string; on: boolean; onClick: () => void }) {
  return (
    <button
      type="button"
      className={classes('category-tick', on && 'on')}
      aria-label={`Elegir ${name}`}
      aria-pressed={on}
      onClick={onClick}
    >
      <span>{on && <Icon k="ck" z={18} />}</span>
    </button>
  )
}
