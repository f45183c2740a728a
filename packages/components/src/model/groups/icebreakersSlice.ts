import {createReducer, isAnyOf, original} from '@reduxjs/toolkit'
import {replaceEqualDeep} from '@tanstack/react-query'
import {SigningOutAction} from '@/model/auth/authActions'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import type {IcebreakerResponses, IcebreakerSpec} from './communityRecords'
import {
  ClearIcebreakerDrafts,
  IcebreakerDraftChanged,
  IcebreakerResponsesChanged,
  IcebreakerSpecsChanged,
  OneMemberIcebreakerResponsesChanged,
} from './groupsActions'

/** All maps have group ids as their first key. */
export type IcebreakersState = {
  /** The signed-in user's unsaved answers, by field id. */
  FIELD_MEMBER_FIELD_RESPONSE_DRAFTS: Record<string, Record<string, string>>
  /** By user id, then by field id. */
  FIELD_MEMBER_FIELD_RESPONSES: Record<string, Record<string, IcebreakerResponses>>
  FIELD_MEMBER_FIELD_SPECS: Record<string, Record<string, IcebreakerSpec>>
}

const initialState: IcebreakersState = {
  FIELD_MEMBER_FIELD_RESPONSE_DRAFTS: {},
  FIELD_MEMBER_FIELD_RESPONSES: {},
  FIELD_MEMBER_FIELD_SPECS: {},
}

export const IcebreakerReducer = createReducer(initialState, builder =>
  builder
    .addCase(IcebreakerSpecsChanged, (state, {payload: {communityId, spec}}) => {
      state.FIELD_MEMBER_FIELD_SPECS[communityId] = Object.fromEntries(
        Object.entries(spec).map(([fieldId, field]) => [fieldId, {...field, communityId, fieldId}]),
      )
    })
    .addCase(IcebreakerResponsesChanged, (state, {payload}) => {
      const {communityId, responses} = payload
      const stored = original(state)?.FIELD_MEMBER_FIELD_RESPONSES[communityId]
      // The responses of a large group take megabytes, so unchanged ones aren't persisted again.
      const merged = replaceEqualDeep(stored, responses)
      if (merged !== stored) state.FIELD_MEMBER_FIELD_RESPONSES[communityId] = merged
    })
    .addCase(OneMemberIcebreakerResponsesChanged, (state, {payload}) => {
      const members = (state.FIELD_MEMBER_FIELD_RESPONSES[payload.communityId] ??= {})
      members[payload.userId] = payload.responses
    })
    .addCase(IcebreakerDraftChanged, (state, {payload: {communityId, fieldId, value}}) => {
      const drafts = (state.FIELD_MEMBER_FIELD_RESPONSE_DRAFTS[communityId] ??= {})
      drafts[fieldId] = value
    })
    .addMatcher(isAnyOf(ClearIcebreakerDrafts, AppColdStart), state => {
      state.FIELD_MEMBER_FIELD_RESPONSE_DRAFTS = {}
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
