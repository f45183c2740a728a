/** What this area says in English to everybody. */
export const InviteTexts = {
  fromContacts: 'Invite from contacts',
  importByEmail: 'import by email',
  invitationSent: 'Invitation sent successfully!',
  invite: 'Invite',
  onZorvi: 'On Zorvi',
  or: 'Or,',
  qr: 'QR',
  recommended: 'Recommended',
  scanToJoin: 'Scan to join',
} as const
