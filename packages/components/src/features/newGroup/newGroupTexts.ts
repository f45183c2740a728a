import {Addresses} from '../../config/settings'

/** What this area says in English to everybody. */
export const NewGroupTexts = {
  contactsArePrivate: 'Your contacts are private and never spammed.',
  contactsPurpose: "Learn who's already on Zorvi and quickly invite contacts to your group.",
  editProfile: 'Finish your profile',
  education: 'Getting started',
  emailError: 'A valid email is required.',
  failure: 'Something went wrong',
  failureHelp: `Please try again, or contact ${Addresses.support}`,
  groupName: 'Group name',
  inviteContacts: 'Invite contacts',
  nameError: 'Name is required, and should not contain any special characters or numbers.',
  photoError: 'There was an error uploading your photo. Please try again later!',
  submitError: 'Something went wrong. Please try again or contact Zorvi support.',
} as const

export const PaymentMeans = {
  donations: 'Donations',
  paidEvents: 'Paid Events',
  memberships: 'Memberships',
  fundraisers: 'Fundraisers',
  merch: 'Merch',
  other: 'Other',
} as const
