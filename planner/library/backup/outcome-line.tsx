import { ErrorLine } from '../../shell/controls/field.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'

/** How an export or an import went. */
export interface Outcome {
  readonly ok: boolean
  readonly text: string
}

export function OutcomeLine({ ok, text }: Outcome) {
  if (!ok) return <ErrorLine>{text}</ErrorLine>
  return (
    <p className="backup-done" role="status">
      <Icon k="ck" z={18} />
      {text}
    </p>
  )
}
