import {isValidKey} from '../database/values.ts'
import {HOUR} from '../durations.ts'
import type {World} from '../World.ts'

const attemptLifetime = HOUR

/** A code sent by e-mail that hasn't been entered yet. The app can't read these records. */
export type SignInAttempt = {
  createdAt: number
  email: string
  /** After the code is entered, the user who requested it can sign in with the address. */
  isNewLogin?: boolean
  signInLink: string
  userId: string
  verificationCode: string
  wrongCodes?: number
}

export const attemptPath = (secret: string) => `auth/signInAttempts/${secret}`

export const readAttempt = (world: World, secret: string) =>
  isValidKey(secret) ? world.database.read<SignInAttempt>(attemptPath(secret)) : null

export const isOpen = ({createdAt}: SignInAttempt) => Date.now() - createdAt < attemptLifetime

/** Passes an opened link to the device that requested it, even if it was opened on another device. */
export function deliverSignInLink(world: World, secret: string, signInLink: string) {
  const attempt = readAttempt(world, secret)
  if (!attempt || attempt.signInLink !== signInLink) return {error: 'bad-request'}
  if (!isOpen(attempt)) return {error: 'expired'}
  world.database.write({
    [`auth/pendingEmailVerificationByUser/${attempt.userId}/${secret}`]: {signInLink},
  })
  return {}
}

/**
 * Invalidates the user's earlier codes for the address. Codes that others requested for the same address stay
 * valid: otherwise, anybody could invalidate the owner's code.
 */
export function deleteOtherSignInAttempts(
  {accounts, database}: World,
  email: string,
  userId: string,
) {
  const attempts = database.read<Record<string, SignInAttempt>>('auth/signInAttempts') ?? {}
  const former = Object.entries(attempts).filter(
    ([, attempt]) => !isOpen(attempt) || (attempt.email === email && attempt.userId === userId),
  )
  database.write(Object.fromEntries(former.map(([secret]) => [attemptPath(secret), null])))
  const links = new Set(former.map(([, {signInLink}]) => signInLink))
  for (const mail of accounts.mails) if (links.has(mail.oobLink)) accounts.deleteSentMail(mail)
}
