import { useEffect } from 'react'
import { useApp } from '../../core/profile/context.ts'
import type { Profile } from '../../core/profile/profile.ts'
import { shownClub } from '../../core/teams/club-services.ts'
import { visibleTeams } from '../../core/teams/team-store.ts'
import { useLatest } from '../base/use-latest.ts'
import { setAutocorrect } from '../typing/corrector.ts'
import type { KnownName } from '../typing/corrector-rules.ts'

/** Turns the corrector on or off as set in the profile, and gives it the names of the club, its teams and people. */
export function useCorrector(): void {
  const { prefProf, profs } = useApp()
  const people = useLatest(profs)
  const isOn = prefProf?.prefs?.corr !== 'off'
  useEffect(() => setAutocorrect(isOn, () => knownNames(people.current)), [isOn, people])
}

function knownNames(profiles: readonly Profile[]): KnownName[] {
  const { identity, info } = shownClub.getState()
  const places = [identity?.name, ...visibleTeams().map(team => team.n), ...(info.cp ?? []).map(({ n }) => n)]
  const people = [...(info.ct ?? []).map(({ n }) => n), ...profiles.map(({ name }) => name)]
  return [...places.map(n => ({ n: n ?? '' })), ...people.map(n => ({ n, persona: true }))].filter(({ n }) =>
    n.trim(),
  )
}
