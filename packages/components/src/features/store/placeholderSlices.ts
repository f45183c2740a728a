import {createReducer, isAnyOf} from '@reduxjs/toolkit'
import {SigningOutAction} from '../auth/authActions'
import {AppReset} from './appActions'

const nothing: Record<string, unknown> = {}

const keepsItsState = createReducer(nothing, () => undefined)

const answersReset = createReducer(nothing, builder => builder.addCase(AppReset, () => nothing))

const answersResetAndSignOut = createReducer(nothing, builder =>
  builder.addMatcher(isAnyOf(AppReset, SigningOutAction), () => nothing),
)

/** Slices whose areas are not built yet: each empties itself when its successor will. */
export const PlaceholderSlices = {
  appNavigation: keepsItsState,
  auth: answersResetAndSignOut,
  communities: answersResetAndSignOut,
  communityMemberFields: answersResetAndSignOut,
  communityProfiles: answersResetAndSignOut,
  documents: answersResetAndSignOut,
  emailVerification: keepsItsState,
  events: answersResetAndSignOut,
  groupDiscovery: answersResetAndSignOut,
  groupSettings: answersReset,
  invites: answersResetAndSignOut,
  marketplaces: answersResetAndSignOut,
  navigation: keepsItsState,
  notifications: answersResetAndSignOut,
  photos: answersResetAndSignOut,
  reactions: answersResetAndSignOut,
  shops: answersResetAndSignOut,
  stripe: answersResetAndSignOut,
  surveys: answersResetAndSignOut,
  threads: answersResetAndSignOut,
  userProfiles: answersResetAndSignOut,
  userSettings: answersResetAndSignOut,
  waivers: answersResetAndSignOut,
}
