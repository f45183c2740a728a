import {createAction} from '@reduxjs/toolkit'
import type {GroupMetricEvent} from './metrics/GroupMetricEvent'

/** By their ids; sent after every first read, also when nothing new was found. */
export const CommunityAdminMetricEventsLoaded = createAction<{
  communityId: string
  events: Record<string, GroupMetricEvent>
}>('groupSettings/CommunityAdminMetricEventsLoaded')

export const OneCommunityAdminMetricEventLoaded = createAction<{
  communityId: string
  event: GroupMetricEvent
}>('groupSettings/OneCommunityAdminMetricEventLoaded')
