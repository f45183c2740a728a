/** How an invitation reached its reader; "personal" ones are made by the back end alone. */
export type InviteChannel = 'contacts' | 'copy' | 'email' | 'personal' | 'qr' | 'role' | 'share'

/** What stands behind every invite link. */
export type PersonalInvite = {
  admin?: boolean
  communityId?: string
  creationTimestamp?: number
  /** Where the invited person is led. */
  deeplink?: string
  /** Invitations to an event name no group. */
  eventId?: string
  experiments?: Record<string, string>
  /** The record's key, which isn't stored in it. */
  inviteId?: string
  /** Known of those who are invited by e-mail. */
  invitee?: {email?: string; firstName?: string; lastName?: string}
  membership?: {
    freeTrialDurationDays?: number
    freeTrialEnd?: number
    membershipTierId?: string
  }
  owner?: {name?: string; profilePictureUrl?: string; userId?: string}
  roleId?: string
  /** The screen or flow that made it. */
  source?: string
  /** "personal" and "role" open closed doors; others are links that anybody may pass on. */
  type?: string
}
