import { type Documents, pathOf, type Write } from './documents.ts'
import { ServiceError } from './service-error.ts'
import type { Tokens } from './tokens.ts'
import { fromFields } from './values.ts'

export interface IdClaims {
  sub: string
  email: string
  email_verified: boolean
  exp: number
}

/**
 * Whose request this is, by the token in its "Authorization" header; `undefined` without one. A bad or expired token fails
 * as "unauthenticated": the client then fetches a new one and tries again. After "permission denied" it would discard the
 * queued write.
 */
export function identify(authorization: string | undefined, tokens: Tokens): IdClaims | undefined {
  const token = authorization?.replace(/^Bearer /, '')
  if (!token) return undefined
  const claims = tokens.read<IdClaims>(token)
  // Refresh tokens and the codes in mailed links are signed with the same secret, but have no `exp`, so they fail here.
  if (claims && claims.exp * 1000 > Date.now()) return claims
  throw new ServiceError('UNAUTHENTICATED', 'Invalid id token.')
}

/** Throws unless the account owns the document and has a verified e-mail. `firestore.rules` demand the same. */
export function checkAccess(who: IdClaims | undefined, name: string): void {
  if (!who?.email_verified || !pathOf(name).startsWith(`data/users/${who.sub}/`)) refuse()
}

/** The most documents that the hosted service's rules can look up for one commit. */
const MAX_LOOK_UPS = 20

/**
 * Refuses, as `firestore.rules` do, a write that a device repeats although others have changed the document since. The
 * mark that is sent with the write shows this: see `planner/core/cloud/sent-marks.ts`.
 */
export function refuseLateRepeats(
  who: IdClaims | undefined,
  writes: readonly Write[],
  documents: Documents,
): void {
  const stored = (name: string) => {
    const document = documents.get(name)
    return document && fromFields(document.fields)
  }
  let lookUps = 0
  for (const { update } of writes) {
    const before = update?.fields?.velmarSent && stored(update.name)
    if (!before) continue
    const { velmarSent, path, deletes } = fromFields(update.fields!)
    if (Number(velmarSent) > Number(before.velmarSent)) continue
    const name = update.name.slice(0, -pathOf(update.name).length) + path
    // `path` may name another account's document. That is refused at once: the answer must not tell what is stored there.
    checkAccess(who, name)
    const written = stored(name)
    // A document and its mark are written together, so until others write the document, both have the same time stamp.
    const isChanged = deletes ? !!written : Number(written?.velmarAt) !== Number(before.velmarAt)
    if (isChanged || ++lookUps > MAX_LOOK_UPS) refuse()
  }
}

function refuse(): never {
  throw new ServiceError('PERMISSION_DENIED', 'Missing or insufficient permissions.')
}
