import { formatDateDMY, isoDate } from '../../core/time/dates.ts'

/** When something was saved: "ahora", "hace 3 h", "ayer", and from a week on the date. */
export function relativeTime(savedAt: number, now = Date.now()): string {
  if (!savedAt) return '—'
  const minutes = Math.floor((now - savedAt) / 60_000)
  const hours = Math.floor(minutes / 60)
  const days = Math.floor(hours / 24)
  if (minutes < 1) return 'ahora'
  if (hours < 1) return `hace ${minutes} min`
  if (days < 1) return `hace ${hours} h`
  if (days === 1) return 'ayer'
  return days < 7 ? `hace ${days} días` : formatDateDMY(isoDate(new Date(savedAt)))
}
