import { SquarePen } from 'lucide'
import { SvgIcon } from './icons.tsx'

/** Stands for the note below numbered steps. */
export function StepsIcon({ z = 20 }: { z?: number }) {
  return <SvgIcon d={SquarePen} size={z} />
}
