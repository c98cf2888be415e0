import { CircleQuestionMark, Download, Shield, ShieldUser, SlidersHorizontal, Trash2, User } from 'lucide'
import './settings-home.css'
import { settings } from '../../../common/settings.ts'
import { foldText } from '../../../common/text.ts'
import { DAYS_IN_TRASH } from '../../core/lists/trash.ts'
import { useApp, type View } from '../../core/profile/context.ts'
import type { Profile } from '../../core/profile/profile.ts'
import { isAdmin, isEditor } from '../../core/profile/roles.ts'
import { markSearchWords } from '../controls/search-marks.tsx'
import { Icon, type IconNode, SvgIcon } from '../pictures/icons.tsx'
import { VIEW_TITLES } from '../views/views.ts'
import { useSettingsQuery } from './settings-search.ts'

interface Section {
  readonly view: View
  /** What can be done on the page. */
  readonly does: string
  readonly icon: IconNode
  /** Who may open it; everybody where this is missing. */
  readonly isFor?: (profile: Profile | undefined) => boolean
}

const GROUPS: readonly (readonly [title: string, sections: readonly Section[]])[] = [
  [
    'Club y equipo',
    [
      {
        view: 'setclub',
        does: 'Escudo, colores, datos del club, campos, equipación, cuerpo técnico, equipos y horarios',
        icon: Shield,
        isFor: isEditor,
      },
      {
        view: 'setusers',
        does: 'Perfiles, roles, equipos que lleva cada uno y sesión abierta',
        icon: ShieldUser,
        isFor: isAdmin,
      },
    ],
  ],
  [
    'Mi cuenta',
    [
      { view: 'setme', does: 'Mi PIN y reiniciar mi perfil', icon: User },
      { view: 'setapp', does: 'Apariencia y preferencias de la app', icon: SlidersHorizontal },
    ],
  ],
  [
    'Datos',
    [
      {
        view: 'setbackup',
        does: 'Exportar e importar entrenamientos y ejercicios',
        icon: Download,
        isFor: isEditor,
      },
      {
        view: 'settrash',
        does: `Entrenamientos y ejercicios eliminados (${DAYS_IN_TRASH} días)`,
        icon: Trash2,
        isFor: isEditor,
      },
    ],
  ],
  ['Ayuda', [{ view: 'sethelp', does: 'Guía de uso y reportar fallos', icon: CircleQuestionMark }]],
]

/** Whether a settings page is open to a profile. */
export function mayOpen(view: View, profile: Profile | undefined): boolean {
  // The teams are a part of the club that has a page of its own.
  const listed = view === 'setteams' ? 'setclub' : view
  const section = GROUPS.flatMap(([, sections]) => sections).find(section => section.view === listed)
  return section?.isFor?.(profile) ?? true
}

/** The list of the settings pages that the profile may open. */
export function SettingsHome() {
  const { prof } = useApp()
  const query = foldText(useSettingsQuery()).trim()
  const isFound = ({ view, does }: Section) => foldText(`${VIEW_TITLES[view]} ${does}`).includes(query)
  const groups = GROUPS.map(
    ([title, sections]) =>
      [title, sections.filter(section => isFound(section) && mayOpen(section.view, prof))] as const,
  ).filter(([, sections]) => sections.length)

  return (
    <div className="settings-page">
      {!groups.length && <p className="settings-note">Ningún apartado coincide con la búsqueda.</p>}
      {groups.map(([title, sections]) => (
        <section key={title}>
          <h3 className="settings-group-title">{title}</h3>
          <div className="settings-group">
            {sections.map(section => (
              <SectionRow key={section.view} section={section} query={query} />
            ))}
          </div>
        </section>
      ))}
      {settings.site && (
        <p className="settings-note">
          <SiteLink path="/privacidad">Política de privacidad</SiteLink>
          <SiteLink path="/eliminar-cuenta">Eliminar mi cuenta</SiteLink>
        </p>
      )}
    </div>
  )
}

function SectionRow({ section: { view, does, icon }, query }: { section: Section; query: string }) {
  const { go } = useApp()
  return (
    <button type="button" className="kset" onClick={() => go(view)}>
      <SvgIcon d={icon} size={23} />
      <span>
        <b>{markSearchWords(VIEW_TITLES[view] ?? '', [query])}</b>
        <small>{markSearchWords(does, [query])}</small>
      </span>
      <Icon k="cr" z={20} />
    </button>
  )
}

function SiteLink({ path, children }: { path: string; children: string }) {
  return (
    <a href={settings.site + path} target="_blank" rel="noopener noreferrer">
      {children}
    </a>
  )
}
