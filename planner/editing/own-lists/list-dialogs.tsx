import { CategoriesDialog } from './categories-dialog.tsx'
import type { ListDialogProps } from './dialog-props.ts'
import { MaterialPicker } from './material-picker.tsx'

export type ListDialogKind = 'cats' | 'mats'

/** The dialog in which a Block gets its categories or its materials, and the profile own ones. */
export function ListDialogs({ dg, ...props }: ListDialogProps & { dg: ListDialogKind | null }) {
  if (!dg) return null
  return dg === 'cats' ? <CategoriesDialog {...props} /> : <MaterialPicker {...props} />
}
