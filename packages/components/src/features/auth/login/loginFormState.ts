export type AuthMode = 'login' | 'registration'

/** The visible form; null shows the list of sign-in methods. */
export type AuthForm = 'code' | 'email' | 'phone-number' | null

/** Analytics events contain these numbers. */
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

/** Flows have their own header, so the form shows a compact one. */
const flowContexts = new Set([
  'RequestToJoinFlow',
  'eventRegistrationFlow',
  'groupPageNewMemberOnbordingFlow',
  'inviteNewMemberOnbordingFlow',
  'standaloneEventRegistrationFlow',
])

export const isFlowContext = (context: string) => flowContexts.has(context)
