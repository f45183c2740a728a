import {createReducer, isAnyOf} from '@reduxjs/toolkit'
import {AppReset} from '@/model/store/appActions'
import {
  type InitialUserInfo,
  SignedInAction,
  SignedOutAction,
  SigningInAction,
  SigningOutAction,
  UpdateAuthProvider,
  UpdateInitialUserInfo,
  UserInitiatedSignOutAction,
} from './authActions'
import {
  SignInWithEmailLinkOpened,
  SignInWithEmailReset,
  SignInWithEmailStarted,
} from './emailVerification/emailVerificationActions'

export type AuthState =
  'SIGNED_IN' | 'SIGNED_OUT' | 'SIGNING_IN' | 'SIGNING_OUT' | 'UNKNOWN' | 'USER_INITIATED_SIGN_OUT'

export type AuthSliceState = {
  /** Stays until the sign-out has ended, so that its steps can still name the person. */
  activeUserId: string
  /** A visitor in the middle of an e-mail sign-in; never a signed-in person. */
  anonymousUserId: string
  authEmail: string
  authPhoneNumber: string
  authProvider: string
  authState: AuthState
  /**
   * What a link or an invitation told about a visitor, for filling in the form that they sign in with. It
   * ends there: others can write both, and would plant an address as the person's own.
   */
  initialUserInfo: InitialUserInfo
  /** The opened link of a sign-in by e-mail. */
  signInWithEmailLink: string
}

const initialState: AuthSliceState = {
  activeUserId: '',
  anonymousUserId: '',
  authEmail: '',
  authPhoneNumber: '',
  authProvider: '',
  authState: 'UNKNOWN',
  initialUserInfo: {},
  signInWithEmailLink: '',
}

export const AuthReducer = createReducer(initialState, builder =>
  builder
    .addCase(SigningInAction, state => {
      state.authState = 'SIGNING_IN'
    })
    .addCase(SignedInAction, (state, {payload}) => {
      state.activeUserId = payload
      state.anonymousUserId = ''
      state.authState = 'SIGNED_IN'
      state.initialUserInfo = {}
    })
    .addCase(SigningOutAction, state => {
      state.authState = 'SIGNING_OUT'
    })
    .addCase(SignedOutAction, (state, {payload}) => {
      state.activeUserId = ''
      state.anonymousUserId = payload
      state.authState = 'SIGNED_OUT'
    })
    .addCase(UserInitiatedSignOutAction, state => {
      state.authState = 'USER_INITIATED_SIGN_OUT'
    })
    .addCase(UpdateAuthProvider, (state, {payload}) => {
      state.authEmail = payload.authEmail
      state.authPhoneNumber = payload.authPhoneNumber
      state.authProvider = payload.authProvider
    })
    .addCase(UpdateInitialUserInfo, (state, {payload}) => {
      const {email, firstName, lastName} = payload
      state.initialUserInfo = {
        ...state.initialUserInfo,
        ...(email && {email}),
        ...(firstName && {firstName}),
        ...(lastName && {lastName}),
      }
    })
    .addCase(SignInWithEmailLinkOpened, (state, {payload}) => {
      state.signInWithEmailLink = payload
    })
    .addCase(AppReset, () => initialState)
    .addMatcher(isAnyOf(SignInWithEmailReset, SignInWithEmailStarted), state => {
      // A link belongs to the attempt that it was mailed for.
      state.signInWithEmailLink = ''
    }),
)
