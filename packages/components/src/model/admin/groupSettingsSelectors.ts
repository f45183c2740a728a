import {createSelector} from '@reduxjs/toolkit'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import {
  type IcebreakersRootState,
  selectAllIcebreakerResponsesForCommunity,
} from '@/model/members/icebreakerSelectors'
import {emptyRecord} from '@/model/store/emptyRecord'
import type {GroupSettingsState} from './groupSettingsSlice'

/** State that an earlier app version stored may lack any field. */
export type GroupSettingsRootState = {groupSettings: Partial<GroupSettingsState>}
type ActiveGroupRootState = GroupSettingsRootState & Pick<CommunitiesRootState, 'communities'>

/** By group id, then by event id. */
export const selectAllCommunityAdminMetricEvents = ({
  groupSettings,
}: GroupSettingsRootState): GroupSettingsState['communityAdminEvents'] =>
  groupSettings.communityAdminEvents ?? emptyRecord
export const selectAllCommunityAdminMetricEventsLoaded = ({
  groupSettings,
}: GroupSettingsRootState): GroupSettingsState['communityAdminEventsLoaded'] =>
  groupSettings.communityAdminEventsLoaded ?? emptyRecord

/** Sorted from oldest to newest. */
export const selectActiveCommunityAdminMetricEvents = createSelector(
  (state: ActiveGroupRootState) =>
    selectAllCommunityAdminMetricEvents(state)[selectActiveCommunityId(state)] ?? emptyRecord,
  events =>
    Object.values(events).sort(({timestamp: one = 0}, {timestamp: other = 0}) => one - other),
)
export const selectActiveCommunityAdminMetricEventsLoaded = (state: ActiveGroupRootState) =>
  selectAllCommunityAdminMetricEventsLoaded(state)[selectActiveCommunityId(state)] ?? false

/** How many members have answered each question, by field id. */
export const selectIcebreakerResponseCounts = createSelector(
  (state: IcebreakersRootState, communityId: string) =>
    selectAllIcebreakerResponsesForCommunity(state, communityId),
  members => {
    const counts: Record<string, number> = {}
    for (const responses of Object.values(members)) {
      for (const fieldId of Object.keys(responses ?? emptyRecord)) {
        counts[fieldId] = (counts[fieldId] ?? 0) + 1
      }
    }
    return counts
  },
)
