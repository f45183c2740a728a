import {createReducer} from '@reduxjs/toolkit'
import {SignInWithEmailReset, SignInWithEmailStarted} from './emailVerificationActions'

/**
 * A sign-in by e-mail that outlives the run: people leave the app to read their mail. The opened
 * link signs whoever holds it in, so it is kept in the `auth` slice, which is never stored.
 */
export type EmailVerificationState = {
  /** Whose mail is awaited; '' while nobody signs in by e-mail. */
  emailBeingVerified: string
  emailVerificationFullName: string
  emailVerificationSecret: string
}

const initialState: EmailVerificationState = {
  emailBeingVerified: '',
  emailVerificationFullName: '',
  emailVerificationSecret: '',
}

export const EmailVerificationReducer = createReducer(initialState, builder =>
  builder
    .addCase(SignInWithEmailStarted, (_, {payload}) => ({
      emailBeingVerified: payload.email,
      emailVerificationFullName: payload.fullName,
      emailVerificationSecret: payload.secret,
    }))
    .addCase(SignInWithEmailReset, state => {
      state.emailBeingVerified = ''
      state.emailVerificationSecret = ''
    }),
)
