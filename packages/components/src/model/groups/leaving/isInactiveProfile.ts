import type {CommunityProfileRecord} from '../profile/communityProfileRecord'

/**
 * Nobody leads a group that everybody has left: it rests until whoever led it last comes back. One that is
 * being founded counts no members yet.
 */
export const isInactiveProfile = ({
  leadUserIds = {},
  metrics,
}: Pick<CommunityProfileRecord, 'leadUserIds' | 'metrics'>) =>
  metrics !== undefined && Object.keys(leadUserIds).length === 0
