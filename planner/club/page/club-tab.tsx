import './club-tab.css'
import { useApp } from '../../core/profile/context.ts'
import { hasClubRights } from '../../core/profile/roles.ts'
import type { ClubDraft } from '../base/club-draft.ts'
import type { ClubTab } from '../base/club-texts.ts'
import { TeamKitsStaffEditor } from '../kits/team-kits-staff-editor.tsx'
import { CoachTeamsSection } from '../teams/coach-teams-section.tsx'
import { IdentityTab } from './identity-tab.tsx'
import { VenueTab } from './venue-tab.tsx'

interface ClubTabContentProps {
  tab: ClubTab
  draft: Readonly<ClubDraft>
  /** Whether the tab is shown as a step of the club's set-up. */
  alta?: boolean
}

/** The content of a tab of the club's page. The steps of the club's set-up show the same tabs. */
export function ClubTabContent({ tab, draft, alta }: ClubTabContentProps) {
  const canEdit = hasClubRights(useApp().prof)
  if (tab === 'org') return <CoachTeamsSection />
  if (tab === 'kits' || tab === 'ct') return <TeamKitsStaffEditor key={tab} what={tab} alta={alta} />
  return (
    <fieldset className="club-data" disabled={!canEdit}>
      {tab === 'ident' ? <IdentityTab draft={draft} canEdit={canEdit} /> : <VenueTab />}
    </fieldset>
  )
}
