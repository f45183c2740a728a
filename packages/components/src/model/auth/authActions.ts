import {createAction} from '@reduxjs/toolkit'

export type InitialUserInfo = {email?: string; firstName?: string; lastName?: string}

export const SigningInAction = createAction('auth/SigningInAction')

/** The payload is the user's id. */
export const SignedInAction = createAction<string>('auth/SignedInAction')

/** A sign-out has begun: every slice that holds a person's data empties itself. */
export const SigningOutAction = createAction('auth/SigningOutAction')

/** The payload is the id of the anonymous user that stands in while nobody is signed in, or ''. */
export const SignedOutAction = createAction<string>('auth/SignedOutAction')

/** How a screen asks for a sign-out; the auth gate does the rest. */
export const UserInitiatedSignOutAction = createAction('auth/UserInitiatedSignOutAction')

export const UpdateAuthProvider = createAction<{
  authEmail: string
  authPhoneNumber: string
  authProvider: string
}>('auth/UpdateAuthProvider')

export const UpdateInitialUserInfo = createAction<InitialUserInfo>('auth/UpdateInitialUserInfo')
