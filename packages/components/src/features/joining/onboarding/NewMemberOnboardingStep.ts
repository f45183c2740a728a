/** The screen names of the steps, in the order of the flow. */
export const NewMemberOnboardingStep = {
  WELCOME: 'Onboarding_WelcomeMessage',
  PROFILE: 'Onboarding_Profile',
  BACKGROUND: 'Onboarding_Background',
  PRIVATE_INFO: 'Onboarding_PrivateInfo',
  FIND_YOUR_FRIENDS: 'Onboarding_FindYourFriends',
  TOPICS: 'Onboarding_Topics',
  EVENTS: 'Onboarding_Events',
  DOWNLOAD_APP: 'Onboarding_DownloadApp',
  COMPLETE: 'Onboarding_Completion',
} as const
export type NewMemberOnboardingStep =
  (typeof NewMemberOnboardingStep)[keyof typeof NewMemberOnboardingStep]
