/** How an invitation was sent. Only the back end creates "personal" ones. */
export type InviteChannel = 'contacts' | 'copy' | 'email' | 'personal' | 'qr' | 'role' | 'share'

/** The record behind an invite link. */
export type PersonalInvite = {
  admin?: boolean
  communityId?: string
  creationTimestamp?: number
  /** The screen that opens for the invited person. */
  deeplink?: string
  /** Only for invitations to an event, which have no `communityId`. */
  eventId?: string
  experiments?: Record<string, string>
  /** The record's key, which isn't stored in the record itself. */
  inviteId?: string
  /** Only for invitations by email. */
  invitee?: {email?: string; firstName?: string; lastName?: string}
  membership?: {
    freeTrialDurationDays?: number
    freeTrialEnd?: number
    membershipTierId?: string
  }
  owner?: {name?: string; profilePictureUrl?: string; userId?: string}
  roleId?: string
  /** The screen or flow where the invitation was created. */
  source?: string
  /**
   * "personal" and "role" invitations also let people join groups that are full or need approval. Others are
   * links that anybody may share.
   */
  type?: string
}
