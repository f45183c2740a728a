/** What this area says in English to everybody. */
export const NewGroupTexts = {
  contactsArePrivate: 'Your contacts are private and never spammed.',
  contactsPurpose: "Learn who's already on Zorvi and quickly invite contacts to your group.",
  editProfile: 'Finish your profile',
  education: 'Getting started',
  groupName: 'Group name',
  inviteContacts: 'Invite contacts',
} as const

export const PaymentMeans = {
  donations: 'Donations',
  paidEvents: 'Paid Events',
  memberships: 'Memberships',
  fundraisers: 'Fundraisers',
  merch: 'Merch',
  other: 'Other',
} as const
