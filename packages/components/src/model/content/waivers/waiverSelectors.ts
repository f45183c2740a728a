import {createSelector} from '@reduxjs/toolkit'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import type {
  ESignature,
  ESignatureSummary,
  ESignDocument,
  GroupESignatureSummary,
} from './waiverRecords'
import type {WaiversState} from './waiversSlice'

export type WaiversRootState = {waivers: WaiversState}

const noSignatures: Record<string, ESignature> = {}
const noSummary: ESignatureSummary = {}
const noGroupSummaries: Record<string, GroupESignatureSummary> = {}
const noDocuments: Record<string, Record<string, ESignDocument> | null> = {}

export const selectESignatures = ({waivers}: WaiversRootState) =>
  waivers.eSignatures ?? noSignatures
export const selectESignatureSummaryForActiveUser = ({waivers}: WaiversRootState) =>
  waivers.eSignatureSummary ?? noSummary
export const selectESignatureSummaryByGroup = ({waivers}: WaiversRootState) =>
  waivers.eSignatureSummaryByGroup ?? noGroupSummaries
export const selectAllGroupESignDocuments = ({waivers}: WaiversRootState) =>
  waivers.latestESignDocumentsByGroup ?? noDocuments
const selectHeard = ({waivers}: WaiversRootState) => waivers.heard

type Active = CommunitiesRootState & WaiversRootState

/** A group has one; null without. */
export const selectGroupWaiver = (state: WaiversRootState, communityId: string) =>
  Object.values(selectAllGroupESignDocuments(state)[communityId] ?? {})[0] ?? null

export const selectActiveGroupWaiver = (state: Active) =>
  selectGroupWaiver(state, selectActiveCommunityId(state))

/** Whether the database has said in this run what the group's waiver is. */
export const selectIsGroupWaiverKnown = (state: WaiversRootState, communityId: string) =>
  selectHeard(state)?.documentsOf[communityId] === true

export const selectActiveGroupPrimaryESignatureId = createSelector(
  selectActiveGroupWaiver,
  selectESignatureSummaryForActiveUser,
  (waiver, summary) => summary[waiver?.documentId ?? '']?.signatureId ?? '',
)

/** Whether the database has said in this run what the person has signed of it. */
export const selectIsActiveGroupSignatureKnown = (state: Active) =>
  selectHeard(state)?.summary === true &&
  selectIsGroupWaiverKnown(state, selectActiveCommunityId(state))

type Asked = {
  documents: Record<string, ESignDocument> | null | undefined
  profile: CommunityProfileRecord | null
  summary: ESignatureSummary
}

/** The documents whose current version the person has not signed yet. */
export const findUnsigned = ({documents, profile, summary}: Asked) => {
  const listed = profile?.eSignDocuments ?? {}
  const ids = new Set([...Object.keys(listed), ...Object.keys(documents ?? {})])
  return [...ids].filter(id => {
    // The two copies arrive one after the other.
    const version = Math.max(listed[id]?.version ?? 0, documents?.[id]?.version ?? 0)
    return id !== '' && (summary[id]?.version ?? 0) < version
  })
}

type OfGroup = {
  /** Nothing can be heard now: what the device last heard counts as far as it lets somebody in. */
  isDeviceTrusted: boolean
  profile: CommunityProfileRecord | null
}

/** The same for one group; undefined until the database has answered in this run. */
export const makeUnsignedWaiversSelector = () =>
  createSelector(
    [
      selectHeard,
      selectAllGroupESignDocuments,
      selectESignatureSummaryForActiveUser,
      (_state: WaiversRootState, {profile}: OfGroup) => profile,
      (_state: WaiversRootState, {isDeviceTrusted}: OfGroup) => isDeviceTrusted,
    ],
    (heard, documents, summary, profile, isDeviceTrusted) => {
      const communityId = profile?.communityId ?? ''
      const unsigned = findUnsigned({documents: documents[communityId], profile, summary})
      if (heard?.summary && heard.documentsOf[communityId]) return unsigned
      const wasInside = documents[communityId] !== undefined && unsigned.length === 0
      return isDeviceTrusted && wasInside ? unsigned : undefined
    },
  )
