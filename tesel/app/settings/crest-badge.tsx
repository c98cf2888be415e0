import { User } from 'lucide'
import { iconDrawing, outlineIcon } from '../../../common/outline-icon.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import { session } from '../../model/session.ts'
import { crestInitials } from './summaries.ts'

const PERSON = outlineIcon(iconDrawing(User), 1.9)

/** The crest; until there is one, the initials of the club or the coach. */
export function CrestBadge() {
  const { crest } = session.profile
  if (crest) return <img className="crest" src={crest} alt="" />
  return <span className="crest icons">{crestInitials() || <InlineSvg html={PERSON} />}</span>
}
