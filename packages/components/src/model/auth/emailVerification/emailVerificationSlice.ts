import {createReducer} from '@reduxjs/toolkit'
import {AppColdStart} from '@/model/store/appActions'
import {HOUR} from '@/model/time/durations'
import {SigningOutAction} from '../authActions'
import {SignInWithEmailReset, SignInWithEmailStarted} from './emailVerificationActions'

/**
 * A sign-in by e-mail in progress. It is persisted, because people leave the app to read their
 * e-mail. The opened link is kept in the `auth` slice, which isn't persisted, because anyone with
 * the link could sign in.
 */
export type EmailVerificationState = {
  /** The address that the code was sent to; '' if no sign-in is in progress. */
  emailBeingVerified: string
  emailVerificationFullName: string
  /** Whether the address becomes the user's sign-in address. */
  emailVerificationIsNewLogin: boolean
  emailVerificationSecret: string
  /** When the code was requested, by the device's clock. */
  emailVerificationStartedAt: number
  /** The signed-in user who verifies the address; '' for a sign-in. */
  emailVerificationUserId: string
}

const initialState: EmailVerificationState = {
  emailBeingVerified: '',
  emailVerificationFullName: '',
  emailVerificationIsNewLogin: false,
  emailVerificationSecret: '',
  emailVerificationStartedAt: 0,
  emailVerificationUserId: '',
}

/** The back end refuses older codes. */
const codeLifetime = HOUR

export const EmailVerificationReducer = createReducer(initialState, builder =>
  builder
    .addCase(SignInWithEmailStarted, (_, {payload}) => ({
      emailBeingVerified: payload.email,
      emailVerificationFullName: payload.fullName,
      emailVerificationIsNewLogin: payload.isNewLogin ?? false,
      emailVerificationSecret: payload.secret,
      emailVerificationStartedAt: Date.now(),
      emailVerificationUserId: payload.userId ?? '',
    }))
    // The next user must not continue with the code of the previous one.
    .addCase(SigningOutAction, state => (state.emailVerificationUserId ? initialState : state))
    .addCase(SignInWithEmailReset, state => {
      state.emailBeingVerified = ''
      state.emailVerificationSecret = ''
    })
    .addCase(AppColdStart, state => {
      const {emailVerificationStartedAt: startedAt} = state
      // Earlier versions of the app didn't store the time.
      return startedAt && Date.now() - startedAt >= codeLifetime ? initialState : state
    }),
)
