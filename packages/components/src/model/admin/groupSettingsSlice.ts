import {createReducer, original} from '@reduxjs/toolkit'
import {replaceEqualDeep} from '@tanstack/react-query'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import {
  CommunityAdminMetricEventsLoaded,
  OneCommunityAdminMetricEventLoaded,
} from './groupSettingsActions'
import type {GroupMetricEvent} from './metrics/GroupMetricEvent'

export type GroupSettingsState = {
  /**
   * By group id, then by event id: one that arrives twice is held once, and a new one alone is
   * written to the device.
   */
  communityAdminEvents: Record<string, Record<string, GroupMetricEvent>>
  /** The groups whose events have arrived in this run. */
  communityAdminEventsLoaded: Record<string, boolean>
}

const initialState: GroupSettingsState = {
  communityAdminEvents: {},
  communityAdminEventsLoaded: {},
}

const keep = (
  state: GroupSettingsState,
  communityId: string,
  events: Record<string, GroupMetricEvent>,
) => {
  const held = (original(state) ?? state).communityAdminEvents?.[communityId]
  const added: Record<string, GroupMetricEvent> = {}
  for (const [id, event] of Object.entries(events)) {
    const kept = replaceEqualDeep(held?.[id], {...event, id})
    if (kept !== held?.[id]) added[id] = kept
  }
  // A state stored by an earlier version lacks both maps.
  state.communityAdminEvents ??= {}
  if (!held || Object.keys(added).length) {
    state.communityAdminEvents[communityId] = Object.freeze({...held, ...added})
  }
  ;(state.communityAdminEventsLoaded ??= {})[communityId] = true
}

/** Stays through a sign-out: whoever signs in next reads only groups that they lead. */
export const GroupSettingsReducer = createReducer(initialState, builder =>
  builder
    .addCase(CommunityAdminMetricEventsLoaded, (state, {payload: {communityId, events}}) =>
      keep(state, communityId, events),
    )
    .addCase(OneCommunityAdminMetricEventLoaded, (state, {payload: {communityId, event}}) => {
      if (event.id) keep(state, communityId, {[event.id]: event})
    })
    .addCase(AppColdStart, state => {
      state.communityAdminEventsLoaded = {}
    })
    .addCase(AppReset, () => initialState),
)
