import { useRef, useState } from 'react'
import { CardGrid } from '../../planner/shell/card-grid/card-grid.tsx'
import { Badge } from '../../planner/shell/controls/badge.tsx'
import { Button } from '../../planner/shell/controls/button.tsx'
import { Field, TextField } from '../../planner/shell/controls/field.tsx'
import { FittedName } from '../../planner/shell/controls/fitted-name.tsx'
import { PageHeader } from '../../planner/shell/controls/page-header.tsx'
import { EmptyBox, LoadingRows } from '../../planner/shell/controls/placeholders.tsx'
import { RadioButton, RadioGroup } from '../../planner/shell/controls/radio.tsx'
import { markSearchWords } from '../../planner/shell/controls/search-marks.tsx'
import { CollapsibleSection } from '../../planner/shell/controls/section.tsx'
import { Select } from '../../planner/shell/controls/select.tsx'
import { Switch, SwitchRow } from '../../planner/shell/controls/switch.tsx'
import { useTabStrip } from '../../planner/shell/controls/tab-strip.ts'
import { Tabs } from '../../planner/shell/controls/tabs.tsx'
import { DateField, TeamDayPicker } from '../../planner/shell/dates/date-fields.tsx'
import { SeasonStepper } from '../../planner/shell/dates/season-stepper.tsx'
import { ICON_PATHS, Icon, type IconKey } from '../../planner/shell/pictures/icons.tsx'
import { Part } from './part.tsx'

const MESOCYCLES = ['Sin mesociclo', '2ª vuelta', 'Final de temporada'].map((l, v) => ({ v, l }))
const TEAM_DAYS = ['2026-04-09', '2026-04-14', '2026-04-16'].map(date => ({ id: date, date }))
const CLUB_TABS = [
  ['id', 'Identidad'],
  ['in', 'Instalaciones'],
  ['eq', 'Equipación'],
  ['ct', 'Cuerpo técnico'],
] as const

/** The controls that are part of a page. `Layers` has those that open over it. */
export function Controls() {
  const [on, setOn] = useState(true)
  const [mesocycle, setMesocycle] = useState(1)
  const [view, setView] = useState('Semana')
  const [format, setFormat] = useState('Fútbol 11')
  const [date, setDate] = useState('')
  const [season, setSeason] = useState('2025-26')
  const [text, setText] = useState('')
  return (
    <>
      <Part title="Botones">
        <div className="row">
          <Button tipo="acento">Guardar</Button>
          <Button>Cancelar</Button>
          <Button tipo="contorno">
            <Icon k="pl" z={20} /> Añadir equipo
          </Button>
          <Button peligro>Eliminar</Button>
          <Button tipo="acento" disabled>
            Elegir
          </Button>
          <Button tipo="acento" peligro>
            Eliminar todo
          </Button>
        </div>
      </Part>
      <Part title="Campos">
        <TextField label="Nombre" placeholder="Ej. Juvenil A" />
        <TextField label="Fecha" error="Elige una fecha de la temporada." defaultValue="31/02/2026" />
        <Field label="Descripción" note="Se corrige mientras escribes.">
          {links => (
            <textarea
              {...links}
              className="field-input"
              data-corr="1"
              rows={2}
              value={text}
              onChange={event => setText(event.target.value)}
            />
          )}
        </Field>
        <output aria-label="Guardado">{text}</output>
      </Part>
      <Part title="Listas y fechas">
        <div className="column">
          <Select label="Mesociclo" value={mesocycle} onChange={setMesocycle} options={MESOCYCLES} />
          <Select label="Carpeta" value={-1} onChange={() => {}} options={MESOCYCLES} prefix="En" disabled />
          <DateField value={date} onChange={setDate} min="2026-04-10" />
          <TeamDayPicker value={date} days={TEAM_DAYS} onPick={setDate} onOther={setDate} />
          <SeasonStepper value={season} auto="2025-26" onChange={setSeason} />
        </div>
      </Part>
      <Part title="Interruptores, segmentos y fichas">
        <div className="column">
          <SwitchRow
            on={on}
            titulo="Corrector automático"
            sub="Corrige al terminar cada palabra."
            onClick={() => setOn(!on)}
          />
          <SwitchRow on={!on} titulo="Zona para porteros" onClick={() => setOn(!on)} />
          <div className="row">
            <Switch on={on} aria-label="Sale en el calendario" onClick={() => setOn(!on)} />
            <Switch tipo="eqsw" on={on} onClick={() => setOn(!on)}>
              Activo
            </Switch>
          </div>
          <RadioGroup clase="segmented" etiqueta="Vista">
            {['Día', 'Semana', 'Mes'].map(name => (
              <RadioButton key={name} on={name === view} onClick={() => setView(name)}>
                {name}
              </RadioButton>
            ))}
          </RadioGroup>
          <RadioGroup clase="row" etiqueta="Formato">
            {['Fútbol 11', 'Fútbol 7', 'Sala'].map(name => (
              <RadioButton key={name} clase="chip" on={name === format} onClick={() => setFormat(name)}>
                {name}
              </RadioButton>
            ))}
          </RadioGroup>
          <div className="row">
            <Badge>+2</Badge>
            <Badge>Admin</Badge>
            <Badge tono="ok">
              <Icon k="ck" z={14} /> Preparada
            </Badge>
            <Badge tono="warn">Cambiado por mí</Badge>
          </div>
        </div>
      </Part>
      <ClubTabs />
      <Part title="Secciones">
        <PageHeader volver="Configuración" onVolver={() => {}} titulo="Ajustes App" derecha="Guardado" />
        <CollapsibleSection cls="kcard" t="Sesión en este dispositivo" ic={<Icon k="ph" z={20} />}>
          <p>Al abrir la app se pide elegir perfil e introducir el PIN.</p>
        </CollapsibleSection>
      </Part>
      <Part title="Vacío, cargando y búsqueda">
        <div className="column">
          <EmptyBox k="ht">
            Aún no tienes entrenamientos favoritos. Toca el corazón de un entrenamiento para añadirlo aquí.
          </EmptyBox>
          <LoadingRows count={1} />
          <p>{markSearchWords('Entrenamientos y ejercicios eliminados (30 días)', ['dias'])}</p>
          <div style={{ width: 120 }}>
            <FittedName nombre="Juvenil División de Honor" />
          </div>
        </div>
      </Part>
      <Part title="Tarjetas">
        <CardGrid id="w">
          {['Carga', 'Material', 'Equipos', 'Objetivo'].map(name => (
            <div
              key={name}
              className="kcard"
              data-sc={name}
              data-sl={name}
              {...(name === 'Material' && { 'data-min': 2 })}
            >
              {name}
            </div>
          ))}
        </CardGrid>
      </Part>
      <Part title="Iconos">
        <div className="icons">
          {(Object.keys(ICON_PATHS) as IconKey[]).map(key => (
            <small key={key}>
              <Icon k={key} z={23} />
              {key}
            </small>
          ))}
        </div>
      </Part>
    </>
  )
}

function ClubTabs() {
  const [tab, setTab] = useState<(typeof CLUB_TABS)[number][0]>('id')
  const bar = useRef<HTMLDivElement>(null)
  const content = useRef<HTMLDivElement>(null)
  useTabStrip({
    barra: bar,
    pista: content,
    actual: tab,
    ids: CLUB_TABS.map(([id]) => id),
    activo: true,
    cambiar: id => setTab(id as typeof tab),
  })
  return (
    <Part title="Pestañas">
      <div ref={bar}>
        <Tabs pestanas={CLUB_TABS} actual={tab} onCambia={setTab} etiqueta="Club" />
      </div>
      <div ref={content} className="tab-content">
        Contenido de {CLUB_TABS.find(([id]) => id === tab)![1]}
      </div>
    </Part>
  )
}
