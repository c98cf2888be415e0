import type { ComponentType } from 'react'
import { provided } from '../../core/base/provided.ts'
import type { AppContext } from '../../core/profile/context.ts'
import type { ProfilePrefs } from '../../core/profile/profile.ts'

/**
 * Screens that the frame shows but may not import, since their folders come after its own. They are `lazy` components,
 * so that none is loaded before it is opened.
 */
export const [frameScreens, provideScreens] = provided<FrameScreens>('the screens')

interface FrameScreens {
  readonly views: { readonly [V in FrameView]: ComponentType<V extends ListView ? ListScreenProps : object> }
  /** Always there, over every view but the editors: dialogs of folders, the selection's bar, dragging of cards. */
  readonly layers: readonly ComponentType[]
  /** The cards of the settings that choose what the session editor's header and the reports show. */
  readonly headerSettings: ComponentType<PrefCardProps<'cab'>>
  readonly reportSettings: ComponentType<PrefCardProps<'inf'>>
  readonly calendarSearch: CalendarSearch
}

/** The views that are not the frame's own. "favs" is missing: it shows the two lists with `favOnly`. */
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
  /** Moves the calendar to a search's best result. */
  goToBest(query: string): void
  Popup: ComponentType<{ q: string; onElegir: () => void }>
}
