import { useApp } from '../core/profile/context.ts'
import { DeleteAdminDialog, TransferAdminDialog } from './profiles/admin-dialogs.tsx'
import { DeleteProfileDialog } from './profiles/delete-profile.tsx'
import { AdminPinDialog, EnterDialog } from './profiles/pin-dialog.tsx'
import { ProfileEditor } from './profiles/profile-editor.tsx'
import { ChangePasswordDialog, DeleteAccountDialog } from './sign-in/account-dialogs.tsx'

/** The dialog about profiles or the account that `dlg` asks for. Its `key` makes it start empty for each new request. */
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
