import {createReducer, isAnyOf} from '@reduxjs/toolkit'
import {SigningOutAction} from '../auth/authActions'
import {AppReset} from './appActions'

const nothing: Record<string, unknown> = {}

const answersReset = createReducer(nothing, builder => builder.addCase(AppReset, () => nothing))

const answersResetAndSignOut = createReducer(nothing, builder =>
  builder.addMatcher(isAnyOf(AppReset, SigningOutAction), () => nothing),
)

/** Slices whose areas are not built yet: each empties itself when its successor will. */
export const PlaceholderSlices = {
  documents: answersResetAndSignOut,
  groupSettings: answersReset,
  waivers: answersResetAndSignOut,
}
