import {createAction} from '@reduxjs/toolkit'

export type InitialUserInfo = {email?: string; firstName?: string; lastName?: string}

export const SigningInAction = createAction('auth/SigningInAction')

/** The payload is the user's id. */
export const SignedInAction = createAction<string>('auth/SignedInAction')

/** A sign-out has started: slices with user data reset themselves. */
export const SigningOutAction = createAction('auth/SigningOutAction')

/** The payload is the id of the anonymous Firebase user, or ''. */
export const SignedOutAction = createAction<string>('auth/SignedOutAction')

/** Dispatched by screens to sign out; AuthGate handles it. */
export const UserInitiatedSignOutAction = createAction('auth/UserInitiatedSignOutAction')

export const UpdateAuthProvider = createAction<{
  authEmail: string
  authPhoneNumber: string
  authProvider: string
}>('auth/UpdateAuthProvider')

export const UpdateInitialUserInfo = createAction<InitialUserInfo>('auth/UpdateInitialUserInfo')
