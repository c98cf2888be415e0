import { CalendarDays, Contrast, Dumbbell, Heart, Moon, SpellCheck, Sun } from 'lucide'

import './app-settings.css'
import { digitsOnly } from '../../../common/digits-only.ts'
import { selectText } from '../../../common/select-text.ts'
import { patchExerciseStore, useExerciseStore } from '../../core/exercises/exercise-store.ts'
import { blockGroupsState, setBlockGroupsState } from '../../core/lists/block-groups.ts'
import { type ListSort, sortKeys } from '../../core/lists/sorting.ts'
import { useApp } from '../../core/profile/context.ts'
import type { ProfilePrefs, Theme } from '../../core/profile/profile.ts'
import { isViewer } from '../../core/profile/roles.ts'
import {
  getSessionStore,
  patchSessionStore,
  setListSort,
  useSessionStore,
} from '../../core/sessions/session-store.ts'
import { TextField } from '../controls/field.tsx'
import { SwitchRow } from '../controls/switch.tsx'
import { defaultDirection } from '../dialogs/sort-menu.tsx'
import { Icon, type IconNode, SvgIcon } from '../pictures/icons.tsx'
import { SegmentedChoice, TileChoice } from './choices.tsx'
import { HeaderAndReportSettings } from './header-and-report.tsx'
import { SettingsCard } from './settings-card.tsx'
import { SettingsHeader } from './settings-header.tsx'

/** How the planner looks and behaves for a profile. Every choice applies at once. */
export function AppSettingsPage() {
  const { prof } = useApp()
  return (
    <>
      <SettingsHeader t="Ajustes App" />
      <div className="settings-page">
        <Appearance />
        <AutoLock />
        <Layouts />
        <Order />
        <Start />
        <Writing />
        <HeaderAndReportSettings />
        {!isViewer(prof) && <NewSessions />}
      </div>
    </>
  )
}

function smallIcon(icon: IconNode) {
  return <SvgIcon d={icon} size={20} />
}

/** The preferences that apply at present: those of `prefProf`. */
function usePrefs(): ProfilePrefs {
  return useApp().prefProf?.prefs ?? {}
}

function Appearance() {
  const { prefProf, setTheme } = useApp()
  return (
    <SettingsCard t="Apariencia" note="Modo de color de la app. «Automático» sigue el del dispositivo.">
      <TileChoice<Theme>
        three
        label="Modo de color"
        value={prefProf?.theme ?? ''}
        options={[
          { v: '', l: 'Automático', icon: smallIcon(Contrast) },
          { v: 'light', l: 'Claro', icon: smallIcon(Sun) },
          { v: 'dark', l: 'Oscuro', icon: smallIcon(Moon) },
        ]}
        onChange={setTheme}
      />
    </SettingsCard>
  )
}

/** Belongs to the profile that is in, even while all other settings are those of a profile being looked at. */
function AutoLock() {
  const { prof, patchSelf } = useApp()
  const { alock = '' } = prof?.prefs ?? {}
  const set = (value: typeof alock) =>
    patchSelf(profile => ({ ...profile, prefs: { ...profile.prefs, alock: value || undefined } }))
  return (
    <SettingsCard
      t="Bloqueo automático"
      note="Bloquea la app y pide tu PIN al volver de otra aplicación o tras un tiempo sin usarla. También puedes bloquearla a mano desde el menú de perfil."
    >
      <TileChoice<typeof alock>
        three
        label="Bloqueo automático"
        value={alock}
        options={[
          { v: '', l: 'No' },
          { v: 'leave', l: 'Al salir de la app' },
          { v: '1', l: '1 min' },
          { v: '5', l: '5 min' },
          { v: '15', l: '15 min' },
        ]}
        onChange={value => set(value).catch(() => {})}
      />
    </SettingsCard>
  )
}

const LAYOUTS = [
  { v: 'list', l: 'Lista', icon: <Icon k="ls" z={20} /> },
  { v: 'grid', l: 'Cuadrícula', icon: <Icon k="gr" z={20} /> },
] as const

function Layouts() {
  const { setPref } = useApp()
  const trv = useSessionStore(state => state.trv)
  const xv = useExerciseStore(state => state.xv)
  return (
    <SettingsCard t="Vistas" note="Cómo ves cada lista al entrar. La cuadrícula solo se ve en ordenador.">
      <h4>Entrenamientos</h4>
      <TileChoice
        label="Vista de Entrenamientos"
        value={trv}
        options={LAYOUTS}
        onChange={trv => {
          patchSessionStore({ trv })
          setPref('trv', trv)
        }}
      />
      <h4>Ejercicios</h4>
      <TileChoice
        label="Vista de Ejercicios"
        value={xv}
        options={LAYOUTS}
        onChange={xv => {
          patchExerciseStore({ xv })
          setPref('exv', xv)
        }}
      />
    </SettingsCard>
  )
}

function Order() {
  return (
    <SettingsCard t="Orden" note="El criterio con el que se ordenan las listas.">
      <ListOrder list="tr" pref="str" title="Entrenamientos" />
      <ListOrder list="ex" pref="sex" title="Ejercicios" />
    </SettingsCard>
  )
}

function ListOrder({ list, pref, title }: { list: 'tr' | 'ex'; pref: 'str' | 'sex'; title: string }) {
  const { setPref } = useApp()
  const sort = useSessionStore(state => state.sort[list])
  const choose = (change: Partial<Pick<ListSort, 'k' | 'd'>>) => {
    setListSort(list, change)
    const { k, d } = getSessionStore().sort[list]
    setPref(pref, { k, d })
  }
  return (
    <>
      <h4>{title}</h4>
      <TileChoice
        three
        label={`Orden de ${title}`}
        value={sort.k}
        options={sortKeys[list].map(({ k, label }) => ({ v: k, l: label }))}
        // Sorting by last change begins with the newest: the next key must not inherit that direction.
        onChange={k => choose([k, sort.k].includes('mod') ? { k, d: defaultDirection(k) } : { k })}
      />
      {sort.k !== 'manual' && (
        <SegmentedChoice
          label={`Sentido del orden de ${title}`}
          value={sort.d}
          options={[
            { v: 'asc', l: '↑ Ascendente' },
            { v: 'desc', l: '↓ Descendente' },
          ]}
          onChange={d => choose({ d })}
        />
      )}
    </>
  )
}

function Start() {
  const { setPref } = useApp()
  const { tab = 'tr', exg = blockGroupsState() } = usePrefs()
  return (
    <SettingsCard t="Al abrir la app" note="Qué ves nada más entrar con tu perfil.">
      <h4>Pestaña de inicio</h4>
      <TileChoice
        three
        label="Pestaña de inicio"
        value={tab}
        options={[
          { v: 'tr', l: 'Entrenam.', icon: smallIcon(CalendarDays) },
          { v: 'ex', l: 'Ejercicios', icon: smallIcon(Dumbbell) },
          { v: 'fv', l: 'Favoritos', icon: smallIcon(Heart) },
        ]}
        onChange={tab => setPref('tab', tab)}
      />
      <h4>Grupos de Ejercicios</h4>
      <TileChoice
        label="Grupos de Ejercicios"
        value={exg}
        options={[
          { v: 'open', l: 'Desplegados', icon: <Icon k="cd" z={20} /> },
          { v: 'closed', l: 'Plegados', icon: <Icon k="cr" z={20} /> },
        ]}
        onChange={exg => {
          setBlockGroupsState(exg)
          setPref('exg', exg)
        }}
      />
    </SettingsCard>
  )
}

function Writing() {
  const { setPref } = useApp()
  const isOn = usePrefs().corr !== 'off'
  return (
    <SettingsCard t="Escritura" icon={SpellCheck}>
      <SwitchRow
        titulo="Corrector automático"
        sub="Corrige al terminar cada palabra."
        aria-label="Corrector automático"
        on={isOn}
        onClick={() => setPref('corr', isOn ? 'off' : '')}
      />
      {isOn && (
        <dl className="settings-card-examples">
          <dt>Escribes</dt>
          <dd>
            el p1 saca el <u>balon</u> . <u>despues</u> bloca
          </dd>
          <dt>Queda</dt>
          <dd>
            El <b>P1</b> saca el <b>balón</b>. <b>Después</b> bloca
          </dd>
        </dl>
      )}
      {isOn && (
        <p className="settings-card-note">
          ↩ Pulsa <b>Borrar</b> justo después para deshacerlo.
        </p>
      )}
    </SettingsCard>
  )
}

function NewSessions() {
  const { setPref } = useApp()
  const { dur = '', team = '' } = usePrefs()
  return (
    <SettingsCard t="Al crear sesiones" note="Valores que se rellenan solos en lo nuevo que crees.">
      <TextField
        label="Duración por defecto de cada bloque (minutos)"
        type="number"
        inputMode="numeric"
        min={0}
        max={180}
        placeholder="0"
        aria-label="Duración por defecto de cada bloque"
        value={dur}
        onFocus={selectText}
        onBeforeInput={digitsOnly}
        onChange={event => setPref('dur', event.target.value)}
      />
      <TextField
        label="Equipo por defecto"
        note="El equipo es un texto libre; se escribe en las sesiones nuevas. Si lo dejas vacío no se rellena nada."
        maxLength={40}
        placeholder="Por ejemplo: Juvenil A"
        autoComplete="off"
        value={team}
        onChange={event => setPref('team', event.target.value)}
      />
    </SettingsCard>
  )
}
