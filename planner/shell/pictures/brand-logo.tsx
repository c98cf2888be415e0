import './brand-logo.css'
import { brandTile } from './brand-tile.ts'

/** The app's mark beside its name. Where it is shown, `--logo-box` and `--logo-mark` can change the mark's colours. */
export function BrandLogo({ height = 36 }: { height?: number }) {
  return (
    <span className="brand-logo" role="img" aria-label="VELMAR Norba">
      <BrandTile size={height} />
      <BrandName />
    </span>
  )
}

export function BrandTile({ size }: { size: number }) {
  return (
    <svg width={size} height={size} viewBox="0 0 48 48" aria-hidden="true">
      {/* biome-ignore lint/security/noDangerouslySetInnerHtml: the app's own drawing */}
      <g dangerouslySetInnerHTML={{ __html: TILE }} />
    </svg>
  )
}

export function BrandName() {
  return (
    <span className="brand-name">
      <b>VELMAR</b> Norba
    </span>
  )
}

const TILE = brandTile('var(--logo-box, var(--accent))', 'var(--logo-mark, var(--accent-ink))', '#fff').text
