import {createAction, createReducer, isAnyOf} from '@reduxjs/toolkit'
import {SigningOutAction} from '@/model/auth/authActions'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import type {
  ESignature,
  ESignatureSummary,
  ESignDocument,
  GroupESignatureSummary,
} from './waiverRecords'

export type WaiversState = {
  eSignatureSummary?: ESignatureSummary
  eSignatureSummaryByGroup?: Record<string, GroupESignatureSummary>
  eSignatures?: Record<string, ESignature>
  /** Which data was loaded since app start. Persisted data may be outdated. */
  heard?: {documentsOf: Record<string, true>; summary: boolean}
  latestESignDocumentsByGroup?: Record<string, Record<string, ESignDocument> | null>
}

export const ESignatureLoaded = createAction<{eSignature: ESignature; signatureId: string}>(
  'waivers/ESignatureLoaded',
)
export const GroupESignatureSummaryLoaded = createAction<{
  communityId: string
  summary: GroupESignatureSummary
}>('waivers/GroupESignatureSummaryLoaded')
export const GroupsESignDocumentsLoaded = createAction<{
  communityId: string
  documents: Record<string, ESignDocument> | null
}>('waivers/GroupsESignDocumentsLoaded')
export const UserESignatureSummaryLoaded = createAction<ESignatureSummary>(
  'waivers/UserESignatureSummaryLoaded',
)

const initialState: WaiversState = {
  eSignatures: {},
  eSignatureSummary: {},
  eSignatureSummaryByGroup: {},
  latestESignDocumentsByGroup: {},
}

const getLoadedData = (state: WaiversState) => (state.heard ??= {documentsOf: {}, summary: false})

export const WaiversReducer = createReducer(initialState, builder =>
  builder
    .addCase(AppColdStart, state => {
      delete state.heard
    })
    .addCase(ESignatureLoaded, (state, {payload: {eSignature, signatureId}}) => {
      state.eSignatures = {...state.eSignatures, [signatureId]: eSignature}
    })
    .addCase(GroupESignatureSummaryLoaded, (state, {payload: {communityId, summary}}) => {
      state.eSignatureSummaryByGroup = {...state.eSignatureSummaryByGroup, [communityId]: summary}
    })
    .addCase(GroupsESignDocumentsLoaded, (state, {payload: {communityId, documents}}) => {
      state.latestESignDocumentsByGroup = {
        ...state.latestESignDocumentsByGroup,
        [communityId]: documents,
      }
      getLoadedData(state).documentsOf[communityId] = true
    })
    .addCase(UserESignatureSummaryLoaded, (state, {payload}) => {
      state.eSignatureSummary = payload
      getLoadedData(state).summary = true
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
