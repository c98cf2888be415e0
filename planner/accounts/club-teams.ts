export function useClubTeams(): readonly { id: string; name: string }[] {
  return []
}
