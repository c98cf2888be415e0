import { type ReactNode, useState } from 'react'
import { createRoot } from 'react-dom/client'
import '../../public/base.css'
import { Button } from '../../planner/shell/button.tsx'
import { DateField, TeamDayPicker } from '../../planner/shell/date-fields.tsx'
import { DatePicker } from '../../planner/shell/date-picker.tsx'
import { Field } from '../../planner/shell/field.tsx'
import { ICON_PATHS, Icon, type IconKey } from '../../planner/shell/icons.tsx'
import { Modal } from '../../planner/shell/modal.tsx'
import { Select } from '../../planner/shell/select.tsx'
import { Switch, SwitchRow } from '../../planner/shell/switch.tsx'
import { popToast } from '../../planner/shell/toast.ts'
import './page.css'

/** Every control in every state, to look at in light and dark, and to test. */
const DAYS = ['2026-04-09', '2026-04-14', '2026-04-16'].map(date => ({ id: date, date }))

function Kit() {
  const [on, setOn] = useState(true)
  const [meso, setMeso] = useState(2)
  const [date, setDate] = useState('')
  const [period, setPeriod] = useState({ a: '2026-04-09', b: '2026-04-21' })
  const [picker, setPicker] = useState<'range' | 'month'>()
  const [dialog, setDialog] = useState(false)
  return (
    <main>
      <Part title="Botones">
        <Button tipo="acento">Guardar</Button> <Button>Cancelar</Button>{' '}
        <Button tipo="contorno">
          <Icon k="pl" z={20} /> Añadir equipo
        </Button>{' '}
        <Button peligro>Eliminar</Button>{' '}
        <Button tipo="acento" disabled>
          Elegir
        </Button>{' '}
        <Button tipo="acento" peligro>
          Eliminar todo
        </Button>
        <Button tipo="menu">
          <Icon k="fo" z={21} /> Mover a
        </Button>
        <Button tipo="menu" peligro>
          <Icon k="tr" z={21} /> Eliminar
        </Button>
      </Part>
      <Part title="Interruptores">
        <SwitchRow
          on={on}
          titulo="Corrector automático"
          sub="Corrige al terminar cada palabra."
          onClick={() => setOn(!on)}
        />
        <SwitchRow on={!on} titulo="Zona para porteros" onClick={() => setOn(!on)} />
        <Switch on={on} aria-label="Suelto" onClick={() => setOn(!on)} />{' '}
        <Switch tipo="eqsw" on={on} onClick={() => setOn(!on)}>
          Mar
        </Switch>
      </Part>
      <Part title="Campos">
        <Field label="Nombre">
          {links => <input {...links} className="kfld" placeholder="Ej. Juvenil A" />}
        </Field>
        <Field label="Fecha" error="Elige una fecha de la temporada.">
          {links => <input {...links} className="kfld" defaultValue="31/02/2026" />}
        </Field>
      </Part>
      <Part title="Lista">
        <Select
          label="Mesociclo"
          value={meso}
          onChange={setMeso}
          options={[
            { v: 1, l: 'Sin mesociclo' },
            { v: 2, l: '2ª vuelta' },
            { v: 3, l: 'Final de temporada' },
          ]}
        />
      </Part>
      <Part title="Fechas">
        <DateField value={date} onChange={setDate} />
        <br />
        <TeamDayPicker value={date} days={DAYS} onPick={id => setDate(id)} onOther={setDate} />
        <br />
        <Button onClick={() => setPicker('range')}>Periodo</Button>{' '}
        <Button onClick={() => setPicker('month')}>Mes</Button>
        {picker && (
          <DatePicker
            label="Elegir"
            range={picker === 'range'}
            a={period.a}
            b={period.b}
            step={2}
            onSet={(a, b) => setPeriod({ a, b })}
            onClose={() => setPicker(undefined)}
            {...(picker === 'month' && { soloMes: month => setDate(`${month}-01`) })}
          />
        )}
      </Part>
      <Part title="Capas">
        <Button onClick={() => setDialog(true)}>Diálogo</Button>{' '}
        <Button onClick={() => popToast('Entrenamiento copiado')}>Aviso</Button>{' '}
        <Button
          onClick={() => popToast('Guardado', { texto: 'Deshacer', hacer: () => popToast('Deshecho') })}
        >
          Aviso con botón
        </Button>
      </Part>
      {dialog && (
        <Modal onClose={() => setDialog(false)} avisa>
          <h3>Vas a salir sin guardar</h3>
          <p className="svm">Este entrenamiento tiene cambios sin guardar. Si sales ahora, se perderán.</p>
          <div className="nmbtns">
            <Button tipo="acento">Guardar</Button>
            <Button>Descartar</Button>
            <Button onClick={() => setDialog(false)}>Cancelar</Button>
          </div>
        </Modal>
      )}
      <Part title="Iconos">
        <div style={{ display: 'flex', flexWrap: 'wrap', gap: 14 }}>
          {(Object.keys(ICON_PATHS) as IconKey[]).map(key => (
            <small key={key} style={{ textAlign: 'center' }}>
              <Icon k={key} z={23} />
              {key}
            </small>
          ))}
        </div>
      </Part>
    </main>
  )
}

function Part({ title, children }: { title: string; children: ReactNode }) {
  return (
    <div className="part">
      <h4>{title}</h4>
      {children}
    </div>
  )
}

createRoot(document.getElementById('app')!).render(<Kit />)
