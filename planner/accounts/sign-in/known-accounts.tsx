import './known-accounts.css'
import { profilePalette } from '../../core/profile/profile.ts'
import { profileInitials } from '../../core/profile/roles.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { authService } from './auth.ts'
import type { AccountCard } from './device-memory.ts'

/** What the login screen shows of the accounts that this device remembers. */

interface RecentAccountsProps {
  emails: readonly string[]
  onPick: (email: string) => void
  onForget: (email: string) => void
}

export function RecentAccounts({ emails, onPick, onForget }: RecentAccountsProps) {
  return (
    <section className="auth-recents" aria-labelledby="auth-recents">
      <h2 id="auth-recents">Cuentas recientes</h2>
      {emails.map(email => {
        const card = authService.clubOf(email) ?? { email, club: '', logo: '', color: '', admin: '' }
        return (
          <div key={email} className="auth-account">
            <button type="button" aria-label={`Usar la cuenta ${email}`} onClick={() => onPick(email)}>
              <AccountCrest card={card} />
              <span>
                <b>{titleOf(card)}</b>
                <small>{email}</small>
              </span>
            </button>
            <button
              type="button"
              aria-label="Quitar de recientes"
              title="Quitar"
              onClick={() => onForget(email)}
            >
              <Icon k="x" z={20} />
            </button>
          </div>
        )
      })}
    </section>
  )
}

/** The account whose e-mail is being typed. */
export function DetectedAccount({ card }: { card: AccountCard }) {
  if (!card.club && !card.logo) return null
  return (
    <div className="auth-account auth-known">
      <AccountCrest card={card} />
      <span>
        <b>{titleOf(card)}</b>
        <small>{card.club ? 'Club detectado' : 'Usuario detectado'}</small>
      </span>
    </div>
  )
}

/** The club's crest, or its initials on its colour. */
function AccountCrest({ card }: { card: AccountCard }) {
  if (card.logo) return <img className="auth-crest" src={card.logo} alt="" />
  return (
    <span className="auth-crest" style={{ background: card.color || profilePalette[0] }} aria-hidden="true">
      {profileInitials(card.club || nameOf(card.email))}
    </span>
  )
}

function titleOf({ admin, club, email }: AccountCard): string {
  return [admin, club].filter(Boolean).join(' · ') || nameOf(email)
}

function nameOf(email: string): string {
  return email.split('@')[0]!
}
