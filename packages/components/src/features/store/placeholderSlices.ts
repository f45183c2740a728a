import {createReducer} from '@reduxjs/toolkit'
import {AppReset} from './appActions'

const nothing: Record<string, unknown> = {}

/** Slices whose areas are not built yet: each empties itself when its successor will. */
export const PlaceholderSlices = {
  groupSettings: createReducer(nothing, builder => builder.addCase(AppReset, () => nothing)),
}
