/** Shared by the form and the flow around it: the flow asks for a save, the form says how it went. */
export const EditUserProfileState = {
  EMPTY: 0,
  POPULATED: 1,
  SUBMIT_START: 2,
  SUBMIT_FAILURE: 3,
} as const
export type EditUserProfileState = (typeof EditUserProfileState)[keyof typeof EditUserProfileState]

/** The flow that the form stands in. */
export const EditUserProfileMode = {
  EXPRESS_INTEREST: 0,
  NEW_MEMBER_ONBOARDING: 1,
  REGISTRATION: 2,
} as const
export type EditUserProfileMode = (typeof EditUserProfileMode)[keyof typeof EditUserProfileMode]
