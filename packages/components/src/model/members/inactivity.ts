import {InactiveThresholdOverrides} from '../../config/settings.ts'
import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import {DAY} from '../time/durations.ts'

const defaultThreshold = 30

/** The rule by which the back end hides inactive members. The app uses it only for explanations. */
export const SharedCommunityMemberUtils = {
  InactiveThresholdInDays: (communityId: string) =>
    InactiveThresholdOverrides[communityId] ?? defaultThreshold,

  WasRecentlyActive: (
    communityId: string,
    {joinTimestamp = 0, lastActiveTimestamp = 0}: CommunityMemberRecord = {},
    now = Date.now(),
  ) => {
    const daysAway = Math.floor((now - Math.max(joinTimestamp, lastActiveTimestamp)) / DAY)
    return daysAway <= SharedCommunityMemberUtils.InactiveThresholdInDays(communityId)
  },
}
