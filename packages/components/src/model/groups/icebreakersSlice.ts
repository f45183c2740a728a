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

/** All maps are by group id first. */
export type IcebreakersState = {
  /** What the signed-in person has typed and not saved, by field id. */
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
      const held = original(state)?.FIELD_MEMBER_FIELD_RESPONSES[communityId]
      // Those of a large group are megabytes: only what changed is written to the device again.
      const kept = replaceEqualDeep(held, responses)
      if (kept !== held) state.FIELD_MEMBER_FIELD_RESPONSES[communityId] = kept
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
