import type { ReportOptions } from '../../core/profile/report-options.ts'

interface StyleThumbProps {
  colours?: readonly [bars: string, heading: string]
  bar?: ReportOptions['bar']
  landscape?: boolean
  /** The width of the exercise's picture. */
  imageWidth?: number
}

const GREY = '#C9CDC8'
const PITCH = '#2d5a3d'

/** A report's page in miniature. */
export function StyleThumb({
  colours = ['#A96A12', '#E8601C'],
  bar = 'full',
  landscape,
  imageWidth = 16,
}: StyleThumbProps) {
  const [bars, heading] = colours
  const [width, height] = landscape ? [70, 50] : [46, 62]
  const contentWidth = width - 8
  const imageHeight = Math.min(20, imageWidth * 0.6)
  const exercise = (x: number, room: number) => (
    <g transform={`translate(${x} 29)`}>
      <rect width={imageWidth} height={imageHeight} fill={PITCH} />
      {imageWidth < 30 ? (
        <path
          d={`M${imageWidth + 3} 2H${room}M${imageWidth + 3} 6H${room - 3}`}
          stroke={GREY}
          strokeWidth={2}
        />
      ) : (
        <path d={`M0 ${imageHeight + 4}H${room - 6}`} stroke={GREY} strokeWidth={2} />
      )}
    </g>
  )
  return (
    <svg width={width} height={height} aria-hidden="true">
      <rect x={0.5} y={0.5} width={width - 1} height={height - 1} rx={3} fill="#fff" stroke={GREY} />
      <circle cx={9} cy={9} r={5} fill={heading} />
      <rect x={17} y={5} width={22} height={3} rx={1} fill={heading} />
      <rect x={17} y={10} width={15} height={2} rx={1} fill={GREY} />
      <path d={BARS[bar](contentWidth)} fill={bars} />
      {exercise(4, landscape ? 29 : contentWidth)}
      {landscape && exercise(37, 29)}
    </svg>
  )
}

const BARS = {
  full: (width: number) => `M4 19h${width}v6H4z`,
  line: (width: number) => `M4 19h18v3H4zM4 23h${width}v2H4z`,
  tag: (width: number) => `M4 25v-5q0-2 2-2h16q2 0 2 2v5h${width - 20}v1H4z`,
}
