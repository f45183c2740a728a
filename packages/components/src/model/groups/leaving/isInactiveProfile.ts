import type {CommunityProfileRecord} from '../profile/communityProfileRecord'

/**
 * Whether all members have left the group, so that it has no admin. It stays inactive until its last admin
 * rejoins. A group that is just being created has no `metrics` yet.
 */
export const isInactiveProfile = ({
  leadUserIds = {},
  metrics,
}: Pick<CommunityProfileRecord, 'leadUserIds' | 'metrics'>) =>
  metrics !== undefined && Object.keys(leadUserIds).length === 0
