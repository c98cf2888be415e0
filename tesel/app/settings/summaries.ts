import { fieldView } from '../../model/context.ts'
import { LEGEND_POSITIONS, normalizeLegendPosition } from '../../model/legend.ts'
import { session } from '../../model/session.ts'
import { appVersion } from '../help/version-news.ts'
import { counted } from '../library/counted.ts'

/** What each page of the settings says of itself in the menu. */
export const settingsSummary = {
  pizarra: () => {
    const { defView, defGrid, autoNum } = session.profile
    return [
      fieldView(defView).n,
      defGrid ? `cuadrícula ${defGrid} m` : 'sin cuadrícula',
      autoNum === false ? 'flechas sin número' : 'flechas numeradas',
    ].join(' · ')
  },
  export: () => {
    const { exportBg, exportHeader, exportLegend, exportLegPos, exportMeasures } = session.profile
    const position = normalizeLegendPosition(exportLegPos)
    const place = position === 'below' ? 'debajo' : LEGEND_POSITIONS[position].toLowerCase()
    return [
      exportBg === 'light' ? 'Fondo claro' : 'Campo verde',
      exportHeader === true ? 'cabecera' : 'sin cabecera',
      exportLegend === false ? 'sin leyenda' : `leyenda ${place}`,
      exportMeasures === false ? 'sin medidas' : 'con medidas',
    ].join(' · ')
  },
  copia: () => `${counted(session.saved.size, 'pizarra')} · última copia: ${backupAgeText()}`,
  guia: () => 'Cómo se usa cada herramienta',
  acerca: () => `VELMAR | TESEL · versión ${appVersion}`,
}

const DAY = 86_400_000

/** How long ago the last backup was made. */
export function backupAgeText(): string {
  const { lastBackup } = session.profile
  if (!lastBackup) return 'nunca'
  const days = Math.floor((Date.now() - lastBackup) / DAY)
  if (days < 1) return 'hoy'
  if (days === 1) return 'ayer'
  return days < 30 ? `hace ${days} días` : new Date(lastBackup).toLocaleDateString('es-ES')
}

/** Two weeks without a backup are worth a reminder. */
export function isBackupOld(): boolean {
  return Date.now() - (session.profile.lastBackup ?? 0) > 14 * DAY
}

/** Up to three letters that stand for the club, or else for the coach. */
export function crestInitials(): string {
  const { club, name } = session.profile
  const words = (club || name).trim().split(/\s+/)
  const initials = words.filter(word => /^[\p{L}\d]/u.test(word)).map(([first]) => first)
  return initials.slice(0, 3).join('').toUpperCase()
}
