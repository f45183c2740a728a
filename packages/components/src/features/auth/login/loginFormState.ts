export type AuthMode = 'login' | 'registration'

/** The form inside the form; null shows the list of ways to sign in. */
export type AuthForm = 'code' | 'email' | 'phone-number' | null

/** Analytics know these numbers. */
export const State = {
  AUTH_NOT_AVAILABLE: 0,
  IDLE: 1,
  AUTH_STARTED: 2,
  AUTH_SUCCESS: 3,
  SOCIAL_AUTH_ERROR: 4,
} as const

export type State = (typeof State)[keyof typeof State]

export const resolveInitialStateAndForm = (): {authForm: AuthForm; state: State} => ({
  authForm: 'phone-number',
  state: State.AUTH_STARTED,
})

/** Their hosts have a header of their own, so the form begins with a compact one. */
const flowContexts = new Set([
  'RequestToJoinFlow',
  'eventRegistrationFlow',
  'groupPageNewMemberOnbordingFlow',
  'inviteNewMemberOnbordingFlow',
  'standaloneEventRegistrationFlow',
])

export const isFlowContext = (context: string) => flowContexts.has(context)
