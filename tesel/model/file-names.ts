import { fileNamePart } from '../../common/text.ts'

/** The local date as YYYY-MM-DD. */
export function dateStamp(): string {
  const now = new Date()
  const two = (part: number) => String(part).padStart(2, '0')
  return `${now.getFullYear()}-${two(now.getMonth() + 1)}-${two(now.getDate())}`
}

/** Name of an exported picture, without extension. */
export function exportFileName(title: string): string {
  return `${dateStamp()}_VELMAR_Tesel_${fileNamePart(title).slice(0, 60) || 'Pizarra'}`
}
