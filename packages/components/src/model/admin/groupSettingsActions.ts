import {createAction} from '@reduxjs/toolkit'
import type {GroupMetricEvent} from './metrics/GroupMetricEvent'

/** Events by id. Dispatched after the initial load, even if there are no new events. */
export const CommunityAdminMetricEventsLoaded = createAction<{
  communityId: string
  events: Record<string, GroupMetricEvent>
}>('groupSettings/CommunityAdminMetricEventsLoaded')

export const OneCommunityAdminMetricEventLoaded = createAction<{
  communityId: string
  event: GroupMetricEvent
}>('groupSettings/OneCommunityAdminMetricEventLoaded')
