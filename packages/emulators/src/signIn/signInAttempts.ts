import {isValidKey} from '../database/values.ts'
import {HOUR} from '../durations.ts'
import type {World} from '../World.ts'

const attemptLifetime = HOUR

/** A code on its way to an address, until it is entered; out of the app's reach. */
export type SignInAttempt = {
  createdAt: number
  email: string
  /** The account of the one who asked signs in by the address from then on. */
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

/** Hands an opened link to the device that waits for it, wherever it was opened. */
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
 * Of the mails that one person asks for, only the newest signs in. Those that others ask for change
 * nothing: they would take the owner's right code away.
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
