import './material-icon.css'
import { findMaterial } from '../../core/blocks/materials.ts'
import { SvgIcon } from './icons.tsx'

/** The catalogue's drawing of a material. The coach's own materials show their first letter. */
export function MaterialIcon({ n, z = 18 }: { n: string; z?: number }) {
  const material = findMaterial(n)
  if (material) return <SvgIcon d={material.icon} size={z} cls="mic" />
  const [initial = '?'] = n.trim()
  return (
    <span className="mi" aria-hidden="true" style={{ width: z, height: z, fontSize: Math.round(0.58 * z) }}>
      {initial.toUpperCase()}
    </span>
  )
}
