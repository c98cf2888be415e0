/** What the club's page and its helpers share; it outlives the page. */
export interface ClubPageState {
  tab: string
  /** The page is open and saves by itself. */
  auto: boolean
  /** Opens the page; absent within the set-up. */
  ir?: (() => void) | undefined
  /** To be run when the page opens. */
  pend?: (() => void) | undefined
  /** A change of view that waits until the draft is settled. */
  leaveGo?: (() => void) | undefined
  /** A line at the foot of the page. */
  saveNote: string
  /** The stadium is being edited; the field of the second address is shown. */
  estEd: boolean
  sedeOn: boolean
  /** Suggested addresses, the field they belong to, and the message in place of an empty list. */
  sug?: AddressSuggestion[] | undefined
  sugK: 'ed' | 'sd'
  sugMsg: string
}

export interface AddressSuggestion {
  /** The text in the list. */
  readonly t: string
  /** Street and number, town, postcode. */
  readonly ed: string
  readonly ec: string
  readonly ep: string
  /** Position as "lat,lon". */
  readonly ll: string
  /** The place's name, when it has a street too. */
  readonly n: string
}

export const clubPageState: ClubPageState = {
  tab: 'ident',
  auto: false,
  saveNote: '',
  estEd: false,
  sedeOn: false,
  sugK: 'ed',
  sugMsg: '',
}
