import { isHexColour } from '../../../common/text.ts'
import { type StoredRecord, textOf } from '../base/stored.ts'

/** What sessions and exercises both store for their cards in the lists, besides their content. */
export interface CardMarks {
  fav: boolean
  /** Card colour, #RRGGBB or empty. */
  ccol: string
  tag: string
  /** The position in "Mi orden", the order by hand; new items have none. */
  mo?: number
  /** The session that a library exercise was saved from. */
  src?: string
  /** When it was put in the trash. */
  delAt?: number
}

export function cardMarksOf(stored: StoredRecord): CardMarks {
  return {
    fav: !!stored.fav,
    ccol: isHexColour(stored.ccol) ? stored.ccol : '',
    tag: textOf(stored.tag),
    ...(typeof stored.mo === 'number' && { mo: stored.mo }),
    ...(typeof stored.src === 'string' && { src: stored.src }),
    ...(typeof stored.delAt === 'number' && { delAt: stored.delAt }),
  }
}
