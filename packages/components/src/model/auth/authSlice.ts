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
  /** Kept until the sign-out has finished, because its steps need the id. */
  activeUserId: string
  /** Set only during a sign-in by e-mail, when no user is signed in. */
  anonymousUserId: string
  authEmail: string
  authPhoneNumber: string
  authProvider: string
  authState: AuthState
  /**
   * Prefills the sign-in form with data from a link or invitation. Cleared after sign-in: other
   * people can create such links, so their address must not end up as the user's own.
   */
  initialUserInfo: InitialUserInfo
  /** The link that was opened for a sign-in by e-mail. */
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
      // A link is valid only for the attempt that it was e-mailed for.
      state.signInWithEmailLink = ''
    }),
)
