/** State of an email sign-in. Analytics events contain these numbers. */
export const LoginState = {
  EMAIL_REQUIRED: 0,
  EMAIL_SUBMITTED: 1,
  EMAIL_ERROR: 2,
  /** The dialog for the emailed code is open above the form. */
  EMAIL_LINK_SENT: 3,
  ERROR_DISABLED: 4,
  ERROR_NETWORK: 5,
  /** Includes addresses without an account. */
  ERROR_OTHER: 6,
  ERROR_USE_APPLE: 7,
  ERROR_USE_GOOGLE: 8,
  PASSWORD_ERROR: 9,
  PASSWORD_REQUIRED: 10,
  PASSWORD_MISSING: 11,
  PASSWORD_SUBMITTED: 12,
  PASSWORD_TOO_MANY_ATTEMPTS: 13,
  SUCCESS: 14,
} as const

export type LoginState = (typeof LoginState)[keyof typeof LoginState]

type LoginScreenStep = 'enter-email' | 'enter-password' | 'success' | 'switch-to-password'

const passwordStates = new Set<LoginState>([
  LoginState.PASSWORD_ERROR,
  LoginState.PASSWORD_MISSING,
  LoginState.PASSWORD_REQUIRED,
  LoginState.PASSWORD_SUBMITTED,
  LoginState.PASSWORD_TOO_MANY_ATTEMPTS,
])

export const resolveLoginScreenStep = (state: LoginState): LoginScreenStep => {
  if (state === LoginState.EMAIL_LINK_SENT) return 'switch-to-password'
  if (state === LoginState.SUCCESS) return 'success'
  return passwordStates.has(state) ? 'enter-password' : 'enter-email'
}

/** For an account with several sign-in methods, the first match is used. */
export const stateForSignInMethods = (methods: readonly string[]): LoginState => {
  if (methods.includes('password')) return LoginState.PASSWORD_REQUIRED
  if (methods.includes('google.com')) return LoginState.ERROR_USE_GOOGLE
  if (methods.includes('apple.com')) return LoginState.ERROR_USE_APPLE
  return methods.includes('emailLink') ? LoginState.EMAIL_LINK_SENT : LoginState.ERROR_OTHER
}

const passwordFailures: Partial<Record<string, LoginState>> = {
  // With email enumeration protection, Firebase Auth reports a wrong password with this code.
  'auth/invalid-credential': LoginState.PASSWORD_ERROR,
  'auth/network-request-failed': LoginState.ERROR_NETWORK,
  'auth/too-many-requests': LoginState.PASSWORD_TOO_MANY_ATTEMPTS,
  'auth/user-disabled': LoginState.ERROR_DISABLED,
  'auth/wrong-password': LoginState.PASSWORD_ERROR,
}

export const stateForPasswordFailure = (errorCode = '') =>
  passwordFailures[errorCode] ?? LoginState.ERROR_OTHER
