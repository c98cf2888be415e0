import { useEffect, useRef, useState } from 'react'
import { sortKeys } from '../../planner/core/lists/sorting.ts'
import { Button } from '../../planner/shell/controls/button.tsx'
import { useDropdownPlacement } from '../../planner/shell/controls/dropdown-placement.ts'
import { TextField } from '../../planner/shell/controls/field.tsx'
import { DatePicker } from '../../planner/shell/dates/date-picker.tsx'
import { ConfirmDialog } from '../../planner/shell/dialogs/confirm-dialog.tsx'
import { InlineEditZone } from '../../planner/shell/dialogs/edit-guard.tsx'
import { Modal } from '../../planner/shell/dialogs/modal.tsx'
import { Popover } from '../../planner/shell/dialogs/popover.tsx'
import { pressSortKey, SortPanel } from '../../planner/shell/dialogs/sort-menu.tsx'
import { popToast, popUpkeepNote, popWarning } from '../../planner/shell/dialogs/toast.ts'
import { LoadingSplash } from '../../planner/shell/frame/splash.tsx'
import { headerLogoUrl } from '../../planner/shell/pictures/header-logo.ts'
import { Icon } from '../../planner/shell/pictures/icons.tsx'
import { Part } from './part.tsx'

type Layer =
  'confirm' | 'form' | 'next' | 'long' | 'fixed' | 'sort' | 'range' | 'month' | 'splash' | 'splash-out'

const POLICY = Array.from(
  { length: 14 },
  (_, at) => `${at + 1}. Tus datos son tuyos y van contigo a todos tus aparatos.`,
)

/** The logo of printed reports. */
function PrintedLogo() {
  const [address, setAddress] = useState<string>()
  useEffect(() => void headerLogoUrl().then(setAddress), [])
  return <img src={address} alt="VELMAR Norba" height={36} />
}

/** Dialogs, menus and messages that open over a page. */
export function Layers() {
  const [layer, setLayer] = useState<Layer>()
  const [sort, setSort] = useState<{ k: string; d: 'asc' | 'desc' }>({ k: 'date', d: 'desc' })
  const [period, setPeriod] = useState({ a: '2026-04-09', b: '2026-04-21' })
  const close = () => setLayer(undefined)
  const opener = (opens: Layer, label: string) => <Button onClick={() => setLayer(opens)}>{label}</Button>
  return (
    <Part title="Capas">
      <div className="row">
        {opener('confirm', 'Pregunta')}
        {opener('form', 'Formulario')}
        {opener('long', 'Diálogo largo')}
        {opener('fixed', 'Diálogo fijo')}
        {opener('sort', 'Ordenar')}
        {opener('range', 'Periodo')}
        {opener('month', 'Ir a otro mes')}
        {opener('splash', 'Portada')}
        <Button onClick={() => popToast('Guardado')}>Aviso</Button>
        <Button
          onClick={() => popToast('Guardado', { texto: 'Deshacer', hacer: () => popToast('Deshecho') })}
        >
          Aviso con botón
        </Button>
        <Button
          onClick={() => {
            popWarning('Ya existe')
            popUpkeepNote('Carpetas al día')
          }}
        >
          Aviso e informe
        </Button>
        <CardMenu onDelete={() => setLayer('confirm')} />
      </div>
      <EditInPlace />
      <PrintedLogo />
      {layer === 'confirm' && (
        <ConfirmDialog
          titulo="¿Eliminar «Porteros base»?"
          texto="Dentro hay 6 entrenamientos. ¿Qué quieres hacer con ellos?"
          onClose={close}
          botones={
            <>
              <Button onClick={close}>Eliminar solo la carpeta</Button>
              <Button tipo="acento" peligro onClick={close}>
                Eliminar también el contenido
              </Button>
              <Button onClick={close}>Cancelar</Button>
            </>
          }
        />
      )}
      {(layer === 'form' || layer === 'next') && (
        <Modal key={layer} onClose={close} avisa>
          <h3>{layer === 'form' ? 'Cambiar contraseña' : 'Otro diálogo'}</h3>
          <TextField label="Contraseña actual" />
          <TextField label="Nueva contraseña" />
          <div className="nmbtns">
            <Button tipo="acento" onClick={() => setLayer(layer === 'form' ? 'next' : 'form')}>
              Siguiente
            </Button>
            <Button onClick={close}>Cancelar</Button>
          </div>
        </Modal>
      )}
      {(layer === 'long' || layer === 'fixed') && (
        <Modal onClose={close} fixed={layer === 'fixed'}>
          <h3>Política de privacidad</h3>
          {POLICY.map(text => (
            <p key={text} className="svm">
              {text}
            </p>
          ))}
          <Button tipo="acento" onClick={close}>
            Aceptar
          </Button>
          <Button onClick={close}>Volver</Button>
        </Modal>
      )}
      {layer === 'sort' && (
        <SortPanel
          keys={sortKeys.tr}
          sort={sort}
          onPress={key => setSort(pressSortKey(sort, key))}
          onClose={close}
        />
      )}
      {layer === 'range' && (
        <DatePicker
          label="Periodo"
          range
          {...period}
          step={2}
          onSet={(a, b) => setPeriod({ a, b })}
          onClose={close}
        />
      )}
      {layer === 'month' && (
        <DatePicker label="Ir a otro mes" a={period.a} soloMes={() => {}} onClose={close} />
      )}
      {layer?.startsWith('splash') && (
        // biome-ignore lint/a11y/noStaticElementInteractions: a click shows how the splash ends
        // biome-ignore lint/a11y/useKeyWithClickEvents: only for looking at the splash
        <div onClick={() => setLayer('splash-out')}>
          <LoadingSplash out={layer === 'splash-out'} gone={false} />
        </div>
      )}
      <output aria-label="Periodo elegido">{`${period.a} ${period.b}`}</output>
    </Part>
  )
}

function CardMenu({ onDelete }: { onDelete: () => void }) {
  const [open, setOpen] = useState(false)
  const card = useRef<HTMLDivElement>(null)
  const close = () => setOpen(false)
  useDropdownPlacement(open, card, close)
  return (
    <div ref={card} className="kc">
      <div className="kq">
        <button type="button" className="chip" aria-label="Opciones" onClick={() => setOpen(!open)}>
          <Icon k="md" z={20} />
        </button>
        {open && (
          <Popover onClose={close} clase="cfgp" role="menu" aparte>
            <Button tipo="menu" role="menuitem">
              <Icon k="fo" z={21} /> Mover a
            </Button>
            <Button tipo="menu" role="menuitem">
              <Icon k="cp" z={21} /> Duplicar
            </Button>
            <hr className="menu-rule" />
            <Button tipo="menu" role="menuitem" peligro onClick={onDelete}>
              <Icon k="tr" z={21} /> Eliminar
            </Button>
          </Popover>
        )}
      </div>
    </div>
  )
}

function EditInPlace() {
  const [editing, setEditing] = useState(false)
  const [stadium, setStadium] = useState('Campo Norte')
  return (
    <InlineEditZone
      activo={editing}
      ok="Aceptar"
      values={() => stadium}
      restaurar={setStadium}
      alCerrar={before => {
        setEditing(false)
        if (before !== undefined) popToast('Guardado', { texto: 'Deshacer', hacer: () => setStadium(before) })
      }}
    >
      <div className="row">
        {editing ? (
          <input
            className="field-input"
            aria-label="Estadio"
            value={stadium}
            onChange={event => setStadium(event.target.value)}
          />
        ) : (
          <Button tipo="contorno" onClick={() => setEditing(true)}>
            <Icon k="lp" z={18} /> {stadium}
          </Button>
        )}
      </div>
    </InlineEditZone>
  )
}
