import {createReducer, original} from '@reduxjs/toolkit'
import {replaceEqualDeep} from '@tanstack/react-query'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import {
  CommunityAdminMetricEventsLoaded,
  OneCommunityAdminMetricEventLoaded,
} from './groupSettingsActions'
import type {GroupMetricEvent} from './metrics/GroupMetricEvent'

export type GroupSettingsState = {
  /** By group id, then by event id. */
  communityAdminEvents: Record<string, Record<string, GroupMetricEvent>>
  /** Groups whose events have been loaded since app start. */
  communityAdminEventsLoaded: Record<string, boolean>
}

const initialState: GroupSettingsState = {
  communityAdminEvents: {},
  communityAdminEventsLoaded: {},
}

const storeEvents = (
  state: GroupSettingsState,
  communityId: string,
  events: Record<string, GroupMetricEvent>,
) => {
  const existing = (original(state) ?? state).communityAdminEvents?.[communityId]
  const added: Record<string, GroupMetricEvent> = {}
  for (const [id, event] of Object.entries(events)) {
    const stored = replaceEqualDeep(existing?.[id], {...event, id})
    if (stored !== existing?.[id]) added[id] = stored
  }
  // State that an earlier app version stored lacks both maps.
  state.communityAdminEvents ??= {}
  if (!existing || Object.keys(added).length) {
    state.communityAdminEvents[communityId] = Object.freeze({...existing, ...added})
  }
  ;(state.communityAdminEventsLoaded ??= {})[communityId] = true
}

/**
 * Not reset at sign-out. That is safe, because the app shows these events only for groups that the
 * user leads.
 */
export const GroupSettingsReducer = createReducer(initialState, builder =>
  builder
    .addCase(CommunityAdminMetricEventsLoaded, (state, {payload: {communityId, events}}) =>
      storeEvents(state, communityId, events),
    )
    .addCase(OneCommunityAdminMetricEventLoaded, (state, {payload: {communityId, event}}) => {
      if (event.id) storeEvents(state, communityId, {[event.id]: event})
    })
    .addCase(AppColdStart, state => {
      state.communityAdminEventsLoaded = {}
    })
    .addCase(AppReset, () => initialState),
)
