import {createAction} from '@reduxjs/toolkit'

/** A mail with a code is on its way; the secret names this attempt. */
export const SignInWithEmailStarted = createAction<{
  email: string
  fullName: string
  /** The person will sign in by the address from then on. */
  isNewLogin?: boolean
  secret: string
  /** Who proves that the address is theirs; nobody when it signs somebody in. */
  userId?: string
}>('emailVerification/SignInWithEmailStarted')

/** The payload is the link that was opened, wherever that was, or '' for none. */
export const SignInWithEmailLinkOpened = createAction<string>(
  'emailVerification/SignInWithEmailLinkOpened',
)

export const SignInWithEmailReset = createAction('emailVerification/SignInWithEmailReset')
