/** What this area says in English to everybody. */
export const InviteTexts = {
  fromContacts: 'Invite from contacts',
  invite: 'Invite',
  onZorvi: 'On Zorvi',
  qr: 'QR',
} as const

export const ReferralTexts = {
  benefits: 'How Groups Use Zorvi',
  call: 'Know any groups that are ready for a better experience? Help us reach out to more!',
  close: 'Close',
  copied: 'Referral link copied.',
  copy: 'copy',
  linkTitle: 'Share your referral link',
  screenshot: 'Tap for shareable screenshot',
  share: 'Share',
  title: 'Share the Zorvi ❤️!',
} as const
