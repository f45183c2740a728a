import {databasePath} from '@/model/data/database/databasePath'

/** Those whom a group has invited by e-mail, and who have not come yet. */
export const communityInviteesPath = (communityId: string) =>
  databasePath`/invites/communityInvitees/${communityId}`

export const CommunityInviteesQueryKey = (communityId: string) =>
  [`/invites/communityInvitees/${communityId}`] as const
