import type { ComponentType } from 'react'
import type { AppContext, View } from '../../core/profile/context.ts'
import type { ProfilePrefs } from '../../core/profile/profile.ts'

/**
 * What the frame shows without knowing it: the screens of the subsystems further out. The composition root fills the
 * table before the first screen, with `lazy` components, so that no screen is paid for before it is opened. A screen
 * that is missing is announced in one sentence, with the frame around it working.
 */
export const frameScreens: FrameScreens = { views: {}, layers: [] }

interface FrameScreens {
  readonly views: { [V in FrameView]?: ComponentType<V extends ListView ? ListScreenProps : object> }
  /** Always there, over every view but the editors: dialogs of folders, the selection's bar, dragging of cards. */
  layers: readonly ComponentType[]
  /** The cards of the settings that choose what the session editor's header and the reports show. */
  headerSettings?: ComponentType<PrefCardProps<'cab'>>
  reportSettings?: ComponentType<PrefCardProps<'inf'>>
  calendarSearch?: CalendarSearch
}

/** The views that are not the frame's own. The favourites are the two lists again. */
type FrameView =
  | ListView
  | 'cal'
  | 'edit'
  | 'exedit'
  | 'setme'
  | 'setusers'
  | 'setclub'
  | 'setteams'
  | 'setbackup'
  | 'settrash'

type ListView = 'dash' | 'exlist'

interface ListScreenProps {
  favOnly?: boolean
}

export interface PrefCardProps<K extends keyof ProfilePrefs> {
  value: ProfilePrefs[K]
  setPref: AppContext['setPref']
}

interface CalendarSearch {
  /** What a search finds, best first; `go` moves the calendar there. */
  suggestions(query: string): readonly { go(): void }[]
  Popup: ComponentType<{ q: string; onElegir: () => void }>
}

export function screenOf(view: View) {
  return (frameScreens.views as Partial<Record<View, ComponentType>>)[view]
}
