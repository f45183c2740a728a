/**
 * State of the profile form, shared with the flow around it. The flow starts a save by setting
 * SUBMIT_START, and the form sets the result.
 */
export const EditUserProfileState = {
  EMPTY: 0,
  POPULATED: 1,
  SUBMIT_START: 2,
  SUBMIT_FAILURE: 3,
} as const
export type EditUserProfileState = (typeof EditUserProfileState)[keyof typeof EditUserProfileState]

/** The flow that contains the form. */
export const EditUserProfileMode = {
  EXPRESS_INTEREST: 0,
  NEW_MEMBER_ONBOARDING: 1,
  REGISTRATION: 2,
} as const
export type EditUserProfileMode = (typeof EditUserProfileMode)[keyof typeof EditUserProfileMode]
