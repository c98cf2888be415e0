import { CategoriesDialog } from './categories-dialog.tsx'
import type { ListDialogProps } from './dialog-props.ts'
import { MaterialPicker } from './material-picker.tsx'

export type ListDialogKind = 'cats' | 'mats'

/** The dialog for a Block's categories or materials, in which the coach can also add new ones to the profile's lists. */
export function ListDialogs({ dg, ...props }: ListDialogProps & { dg: ListDialogKind | null }) {
  if (!dg) return null
  return dg === 'cats' ? <CategoriesDialog {...props} /> : <MaterialPicker {...props} />
}
