import {createAction} from '@reduxjs/toolkit'

/** A code is being e-mailed. The secret identifies this attempt. */
export const SignInWithEmailStarted = createAction<{
  email: string
  fullName: string
  /** The address becomes the user's sign-in address. */
  isNewLogin?: boolean
  secret: string
  /** The signed-in user who verifies the address; empty for a sign-in. */
  userId?: string
}>('emailVerification/SignInWithEmailStarted')

/** The payload is the opened link (possibly opened on another device), or ''. */
export const SignInWithEmailLinkOpened = createAction<string>(
  'emailVerification/SignInWithEmailLinkOpened',
)

export const SignInWithEmailReset = createAction('emailVerification/SignInWithEmailReset')
