import {InactiveThresholdOverrides} from '@/config/settings'
import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import {DAY} from '@/model/time/durations'

const usualThreshold = 30

/** When the back end hides a member from the group's list; the app only explains it. */
export const SharedCommunityMemberUtils = {
  InactiveThresholdInDays: (communityId: string) =>
    InactiveThresholdOverrides[communityId] ?? usualThreshold,

  WasRecentlyActive: (
    communityId: string,
    {joinTimestamp = 0, lastActiveTimestamp = 0}: CommunityMemberRecord = {},
    now = Date.now(),
  ) => {
    const daysAway = Math.floor((now - Math.max(joinTimestamp, lastActiveTimestamp)) / DAY)
    return daysAway <= SharedCommunityMemberUtils.InactiveThresholdInDays(communityId)
  },
}
