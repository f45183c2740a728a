/** The steps in their order, by the names under which analytics know them. */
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
