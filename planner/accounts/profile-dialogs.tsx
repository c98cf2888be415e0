import { useApp } from '../core/app/context.ts'
import { ChangePasswordDialog, DeleteAccountDialog } from './account-dialogs.tsx'
import { DeleteAdminDialog, TransferAdminDialog } from './admin-dialogs.tsx'
import { DeleteProfileDialog } from './delete-profile.tsx'
import { AdminPinDialog, EnterDialog } from './pin-dialog.tsx'
import { ProfileEditor } from './profile-editor.tsx'

/** Whichever dialog about profiles or the account is asked for. A new request never shows what an earlier one held. */
export function ProfileDialogs() {
  const { dlg } = useApp()
  if (!dlg) return null
  const key = JSON.stringify(dlg)
  switch (dlg.k) {
    case 'pform':
      return <ProfileEditor key={key} request={dlg} />
    case 'ppin':
      return dlg.purpose === 'enter' ? (
        <EnterDialog key={key} pid={dlg.pid} />
      ) : (
        <AdminPinDialog key={key} request={dlg} />
      )
    case 'pdel':
      return <DeleteProfileDialog key={key} pid={dlg.pid} />
    case 'atrans':
      return <TransferAdminDialog />
    case 'adel':
      return <DeleteAdminDialog />
    case 'acdel':
      return <DeleteAccountDialog />
    case 'pwchg':
      return <ChangePasswordDialog />
  }
}
