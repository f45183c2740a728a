import {createSelector} from '@reduxjs/toolkit'
import {useSelector} from 'react-redux'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import type {Counters, UserEventsState} from './userEventsSlice'

type UserEventsRootState = {userEvents: UserEventsState}

// State that an earlier app version stored may lack any field.
const none: Readonly<Record<string, never>> = {}

export const selectUserImpressionMetrics = (state: UserEventsRootState): Counters =>
  state.userEvents.FIELD_USER_IMPRESSION_METRICS ?? none
export const selectUserImpressionMetricsLoaded = (state: UserEventsRootState) =>
  state.userEvents.userImpressionMetricsLoaded ?? false
export const selectUserInteractions = (state: UserEventsRootState): Counters =>
  state.userEvents.userInteractions ?? none
export const selectUserInteractionsLoaded = (state: UserEventsRootState) =>
  state.userEvents.userInteractionsLoaded ?? false

/** By group id, like the two selectors below. */
export const selectCommunityInteractions = (state: UserEventsRootState): Record<string, Counters> =>
  state.userEvents.FIELD_COMMUNITY_INTERACTION_METRICS ?? none
export const selectCommunityImpressionMetricsLoaded = (
  state: UserEventsRootState,
): Record<string, true> => state.userEvents.userImpressionsByCommunityLoaded ?? none
export const selectCommunityInteractionMetricsLoaded = (
  state: UserEventsRootState,
): Record<string, true> => state.userEvents.userInteractionsByCommunityLoaded ?? none

export const ActiveCommunityImpressionsSelector = (
  state: Pick<CommunitiesRootState, 'communities'> & UserEventsRootState,
): Counters =>
  state.userEvents.FIELD_COMMUNITY_IMPRESSION_METRICS?.[selectActiveCommunityId(state)] ?? none

/** A screen that was never opened counts as seen now, so nothing on it is marked as new. */
const lastViewed = (screen: string) =>
  createSelector(
    [ActiveCommunityImpressionsSelector],
    impressions => impressions[screen]?.lastTimestamp || Date.now(),
  )

export const selectContentScreenLastViewedTimestamp = lastViewed('ContentScreen')
export const EventsScreenLastViewedTimestampSelector = lastViewed('EventsScreen')
export const MembersScreenLastViewedTimestampSelector = lastViewed('MembersScreen')
export const TopicsScreenLastViewedTimestampSelector = lastViewed('TopicsScreen')

export const useUserInteractions = () => ({
  loaded: useSelector(selectUserInteractionsLoaded),
  userInteractions: useSelector(selectUserInteractions),
})
