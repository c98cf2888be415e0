import './brand-logo.css'
import { brandMark } from '../../common/brand.ts'

/** The app's mark beside its name, in the colours of whatever it stands on. */
export function BrandLogo({ height = 36 }: { height?: number }) {
  return (
    <span className="brand-logo" role="img" aria-label="VELMAR Norba">
      <svg width={height} height={height} viewBox="0 0 48 48" aria-hidden="true">
        <rect width="48" height="48" rx="11" fill="var(--logo-box, var(--accent))" />
        {/* biome-ignore lint/security/noDangerouslySetInnerHtml: the app's own drawing */}
        <g transform="translate(7.7 7.7) scale(0.68)" dangerouslySetInnerHTML={{ __html: MARK }} />
      </svg>
      <BrandName />
    </span>
  )
}

export function BrandName() {
  return (
    <span className="brand-name">
      <b>VELMAR</b> Norba
    </span>
  )
}

const MARK = brandMark('var(--logo-mark, var(--accent-ink))', '#fff').text
