import {databasePath} from '@/model/data/database/databasePath'

/** The people whom a group has invited by email and who haven't joined yet. */
export const communityInviteesPath = (communityId: string) =>
  databasePath`/invites/communityInvitees/${communityId}`

export const CommunityInviteesQueryKey = (communityId: string) =>
  [`/invites/communityInvitees/${communityId}`] as const
