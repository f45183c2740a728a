import {createReducer} from '@reduxjs/toolkit'
import {SigningOutAction} from '../authActions'
import {SignInWithEmailReset, SignInWithEmailStarted} from './emailVerificationActions'

/**
 * A sign-in by e-mail that outlives the run: people leave the app to read their mail. The opened
 * link signs whoever holds it in, so it is kept in the `auth` slice, which is never stored.
 */
export type EmailVerificationState = {
  /** Whose mail is awaited; '' while nobody signs in by e-mail. */
  emailBeingVerified: string
  emailVerificationFullName: string
  /** Whether the person will sign in by the address from then on. */
  emailVerificationIsNewLogin: boolean
  emailVerificationSecret: string
  /** Whose code it is; '' for one that signs somebody in. */
  emailVerificationUserId: string
}

const initialState: EmailVerificationState = {
  emailBeingVerified: '',
  emailVerificationFullName: '',
  emailVerificationIsNewLogin: false,
  emailVerificationSecret: '',
  emailVerificationUserId: '',
}

export const EmailVerificationReducer = createReducer(initialState, builder =>
  builder
    .addCase(SignInWithEmailStarted, (_, {payload}) => ({
      emailBeingVerified: payload.email,
      emailVerificationFullName: payload.fullName,
      emailVerificationIsNewLogin: payload.isNewLogin ?? false,
      emailVerificationSecret: payload.secret,
      emailVerificationUserId: payload.userId ?? '',
    }))
    // Whoever signs in next would get an account by somebody else's code.
    .addCase(SigningOutAction, state => (state.emailVerificationUserId ? initialState : state))
    .addCase(SignInWithEmailReset, state => {
      state.emailBeingVerified = ''
      state.emailVerificationSecret = ''
    }),
)
