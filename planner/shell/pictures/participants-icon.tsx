/** A pair of goalkeeper's gloves, as high as `z`. */
export function ParticipantsIcon({ z }: { z: number }) {
  return (
    <svg
      width={Math.round(1.15 * z)}
      height={z}
      viewBox="0 0 30 26"
      fill="none"
      stroke="currentColor"
      strokeWidth={1.7}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      <path d={GLOVE} />
      <path d={GLOVE} transform="matrix(-1 0 0 1 30 0)" />
    </svg>
  )
}

const GLOVE =
  'M3.5 24v-4.6C2.2 17.9 1.5 16 1.5 14V7.2a1.6 1.6 0 0 1 3.2 0v4M4.7 7V3.6a1.6 1.6 0 0 1 3.2 0V11M7.9 5.2a1.6 1.6 0 0 1 3.2 0v7.2l1-1.5a1.3 1.3 0 0 1 2.2 1.3l-2.2 5.2-1.6 2V24zM3.5 20.6h7'
