/** The steps' names in analytics events, in the order of the flow. */
export const NewGroupFlowSteps = {
  EDUCATION: 'NewGroupEducationScreen',
  EDIT_PROFILE: 'NewGroupProfileScreen',
  GROUP_NAME: 'NewGroupNameScreen',
  GROUP_PHOTO: 'NewGroupPhotoScreen',
  CONTACTS_PERMISSIONS: 'NewGroupContactsPermissions',
  INVITE: 'NewGroupInviteScreen',
  PAYMENTS_SURVEY: 'NewGroupPaymentSurveyScreen',
} as const

export type NewGroupFlowStep = (typeof NewGroupFlowSteps)[keyof typeof NewGroupFlowSteps]
