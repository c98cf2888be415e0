import { CalendarDays, ClipboardCheck, Dumbbell, Heart, type IconNode, Settings } from 'lucide'
import type { ListKind } from '../../core/folders/folder-tree.ts'
import type { View } from '../../core/profile/context.ts'
import type { NavList } from './nav-lists.ts'

export interface NavItem {
  readonly v: View
  readonly t: string
  readonly d: IconNode
  /** What unfolds under the entry. */
  readonly list?: NavList
}

/** The entries of the navigation, in their order. */
export const NAV_ITEMS: readonly NavItem[] = [
  { v: 'dash', t: 'Entrenamientos', d: ClipboardCheck, list: 'tr' },
  { v: 'exlist', t: 'Ejercicios', d: Dumbbell, list: 'ex' },
  { v: 'cal', t: 'Calendario', d: CalendarDays, list: 'cal' },
  { v: 'favs', t: 'Favoritos', d: Heart },
  { v: 'settings', t: 'Configuración', d: Settings },
]

export const VIEW_TITLES: Readonly<Partial<Record<View, string>>> = {
  dash: 'Entrenamientos',
  exlist: 'Ejercicios',
  cal: 'Calendario',
  favs: 'Favoritos',
  settings: 'Configuración',
  setme: 'Mi perfil',
  setapp: 'Ajustes App',
  setaj: 'Ajustes del editor y del informe',
  settrash: 'Papelera',
  sethelp: 'Ayuda y tutoriales',
  setusers: 'Gestión de Usuarios y Permisos',
  setbackup: 'Copia de seguridad',
  setclub: 'Club',
  setteams: 'Equipos y horarios',
  edit: 'Sesión de trabajo',
  exedit: 'Ejercicio',
  pizarra: 'Pizarra',
}

/** The hints in the empty search field. Views that aren't listed here search for sessions. */
export const SEARCH_PLACEHOLDERS: Readonly<Partial<Record<View, string>>> = {
  exlist: 'Buscar ejercicios...',
  cal: 'Buscar en el calendario...',
  favs: 'Buscar favoritos...',
  settings: 'Buscar en configuración...',
}

/** Returns the settings for each of their pages, and any other view as it is. */
export function navViewOf(view: View): View {
  return view.startsWith('set') ? 'settings' : view
}

/** The pages that the settings lead to. */
export function isSettingsPage(view: View): boolean {
  return navViewOf(view) === 'settings' && view !== 'settings'
}

/** The views that list sessions or exercises. */
export function isListView(view: View): view is 'dash' | 'exlist' | 'favs' {
  return view === 'dash' || view === 'exlist' || view === 'favs'
}

/** What a view lists, if anything. */
export function listKindOf(view: View, favouritesTab: ListKind): ListKind | undefined {
  if (!isListView(view)) return undefined
  return view === 'favs' ? favouritesTab : view === 'dash' ? 'tr' : 'ex'
}
