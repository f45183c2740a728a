import {createReducer, isAnyOf, original} from '@reduxjs/toolkit'
import {replaceEqualDeep} from '@tanstack/react-query'
import {SigningOutAction} from '@/model/auth/authActions'
import {AppReset} from '@/model/store/appActions'
import {
  CommunityCreated,
  CommunityProfileLoaded,
  CommunityProfileRemoved,
  CommunityProfileUpdated,
  MarketplaceCommunityLoaded,
} from '../groupsActions'
import type {CommunityProfileRecord} from './communityProfileRecord'

export type CommunityProfilesState = {
  FIELD_COMMUNITY_PROFILES: Record<string, CommunityProfileRecord>
}

const initialState: CommunityProfilesState = {FIELD_COMMUNITY_PROFILES: {}}

const profileOf = (state: CommunityProfilesState, communityId: string) =>
  (original(state) ?? state).FIELD_COMMUNITY_PROFILES[communityId]

/** Keeps the stored object if the new one is equal, to avoid re-rendering every screen of the group. */
const setProfile = (
  state: CommunityProfilesState,
  communityId: string,
  profile: CommunityProfileRecord,
) => {
  const stored = profileOf(state, communityId)
  const changed = replaceEqualDeep(stored, {...profile, communityId})
  if (changed !== stored) state.FIELD_COMMUNITY_PROFILES[communityId] = changed
}

const setFields = (
  state: CommunityProfilesState,
  communityId: string,
  fields: CommunityProfileRecord = {},
) => setProfile(state, communityId, {...profileOf(state, communityId), ...fields})

export const CommunityProfilesReducer = createReducer(initialState, builder =>
  builder
    .addCase(CommunityProfileLoaded, (state, {payload}) =>
      setProfile(state, payload.communityId, payload.profile),
    )
    .addCase(CommunityProfileUpdated, (state, {payload}) =>
      setFields(state, payload.communityId, payload.profile),
    )
    .addCase(CommunityProfileRemoved, (state, {payload}) => {
      delete state.FIELD_COMMUNITY_PROFILES[payload.communityId]
    })
    .addCase(CommunityCreated, (state, {payload}) =>
      setFields(state, payload.communityId, {communityName: payload.community.name}),
    )
    .addCase(MarketplaceCommunityLoaded, (state, {payload}) =>
      setFields(state, payload.communityId, payload.community.profile),
    )
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
