import {createAction} from '@reduxjs/toolkit'

/** A mail with a code and a link is on its way; the secret names this attempt. */
export const SignInWithEmailStarted = createAction<{
  email: string
  fullName: string
  secret: string
}>('emailVerification/SignInWithEmailStarted')

/** The payload is the link that was opened, wherever that was, or '' for none. */
export const SignInWithEmailLinkOpened = createAction<string>(
  'emailVerification/SignInWithEmailLinkOpened',
)

export const SignInWithEmailReset = createAction('emailVerification/SignInWithEmailReset')
