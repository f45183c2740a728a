import {createReducer, isAnyOf, original} from '@reduxjs/toolkit'
import {replaceEqualDeep} from '@tanstack/react-query'
import {EntireEventAttendanceUpdated, OneEventAttendanceUpdated} from '@/model/events/eventsActions'
import {CommunityMembersLoaded, OneCommunityMemberUpdated} from '@/model/groups/groupsActions'
import {NavigationActions} from '@/model/navigation/navigationActions'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import {SigningOutAction} from '../authActions'
import type {UserProfileRecord} from './userProfileRecord'
import {
  SelectedUserChanged,
  UserProfileChanged,
  UserProfileCreated,
  UserProfileDeleted,
} from './userProfilesActions'

export type UserProfilesState = {
  FIELD_USER_PROFILES: Record<string, UserProfileRecord>
  selectedUserId: string
  /**
   * By user id, whether a profile was loaded since app start. False means that the user has none.
   */
  userProfilesLoaded: Record<string, boolean>
}

/** The name and photo that member and attendance records contain. */
type PersonRecord = {fullName?: string; profilePhotoUrl?: string}

const initialState: UserProfilesState = {
  FIELD_USER_PROFILES: {},
  selectedUserId: '',
  userProfilesLoaded: {},
}

/** Uses names and photos of other records until the users' own profiles are loaded. */
const fillMissingProfiles = (
  draft: UserProfilesState,
  people: Record<string, PersonRecord | null>,
): UserProfilesState => {
  // Bypasses Immer, because creating drafts for thousands of members is slow.
  const state = original(draft) ?? draft
  const profiles = state.FIELD_USER_PROFILES
  const filled: typeof profiles = {}
  for (const [userId, person] of Object.entries(people)) {
    const profile = profiles[userId]
    const fullName = !profile?.fullName && person?.fullName
    const profilePictureUrl = !profile?.profilePictureUrl && person?.profilePhotoUrl
    const isKnown = profile || state.userProfilesLoaded[userId] === false
    if (isKnown && !fullName && !profilePictureUrl) continue
    filled[userId] = {
      ...profile,
      ...(fullName && {fullName}),
      ...(profilePictureUrl && {profilePictureUrl}),
    }
  }
  if (!Object.keys(filled).length) return state
  return {...state, FIELD_USER_PROFILES: {...profiles, ...filled}}
}

export const UserProfilesReducer = createReducer(initialState, builder =>
  builder
    .addCase(UserProfileDeleted, (state, {payload: userId}) => {
      delete state.FIELD_USER_PROFILES[userId]
      state.userProfilesLoaded[userId] = false
    })
    .addCase(SelectedUserChanged, (state, {payload}) => {
      state.selectedUserId = payload
    })
    .addCase(CommunityMembersLoaded, (state, {payload}) =>
      fillMissingProfiles(state, payload.members),
    )
    .addCase(OneCommunityMemberUpdated, (state, {payload}) =>
      fillMissingProfiles(state, {[payload.userId]: payload.member}),
    )
    .addCase(EntireEventAttendanceUpdated, (state, {payload}) =>
      fillMissingProfiles(state, payload.attendance),
    )
    .addCase(OneEventAttendanceUpdated, (state, {payload}) =>
      fillMissingProfiles(state, {[payload.userId]: payload.eventAttendance}),
    )
    .addCase(NavigationActions.LocationChanged, state => {
      state.selectedUserId = ''
    })
    .addCase(AppColdStart, state => {
      state.selectedUserId = ''
      state.userProfilesLoaded = {}
    })
    .addMatcher(isAnyOf(UserProfileChanged, UserProfileCreated), (state, {payload}) => {
      const {profile, userId} = payload
      const existing = original(state)?.FIELD_USER_PROFILES[userId]
      const changed = replaceEqualDeep(existing, {...profile, id: userId})
      if (changed === existing) return
      state.FIELD_USER_PROFILES[userId] = changed
      state.userProfilesLoaded[userId] = true
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
