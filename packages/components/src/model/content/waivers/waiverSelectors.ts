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
const selectLoadedData = ({waivers}: WaiversRootState) => waivers.heard

type Active = CommunitiesRootState & WaiversRootState

/** The group's waiver; null if it has none. */
export const selectGroupWaiver = (state: WaiversRootState, communityId: string) =>
  Object.values(selectAllGroupESignDocuments(state)[communityId] ?? {})[0] ?? null

export const selectActiveGroupWaiver = (state: Active) =>
  selectGroupWaiver(state, selectActiveCommunityId(state))

/** Whether the group's waiver was loaded since app start. */
export const selectIsGroupWaiverKnown = (state: WaiversRootState, communityId: string) =>
  selectLoadedData(state)?.documentsOf[communityId] === true

export const selectActiveGroupPrimaryESignatureId = createSelector(
  selectActiveGroupWaiver,
  selectESignatureSummaryForActiveUser,
  (waiver, summary) => summary[waiver?.documentId ?? '']?.signatureId ?? '',
)

/** Whether the group's waiver and the user's signatures were loaded since app start. */
export const selectIsActiveGroupSignatureKnown = (state: Active) =>
  selectLoadedData(state)?.summary === true &&
  selectIsGroupWaiverKnown(state, selectActiveCommunityId(state))

type WaiverData = {
  documents: Record<string, ESignDocument> | null | undefined
  profile: CommunityProfileRecord | null
  summary: ESignatureSummary
}

/** Ids of the waivers whose current version the user hasn't signed. */
export const findUnsigned = ({documents, profile, summary}: WaiverData) => {
  const listed = profile?.eSignDocuments ?? {}
  const ids = new Set([...Object.keys(listed), ...Object.keys(documents ?? {})])
  return [...ids].filter(id => {
    // The versions in the profile and in the document are updated separately, so the higher one
    // counts.
    const version = Math.max(listed[id]?.version ?? 0, documents?.[id]?.version ?? 0)
    return id !== '' && (summary[id]?.version ?? 0) < version
  })
}

type GroupInputs = {
  /**
   * Whether persisted data may be used because the database can't be reached. It only counts if the
   * user had signed all waivers.
   */
  acceptsCachedData: boolean
  profile: CommunityProfileRecord | null
}

/** Ids of the group's unsigned waivers; undefined until loaded since app start. */
export const makeUnsignedWaiversSelector = () =>
  createSelector(
    [
      selectLoadedData,
      selectAllGroupESignDocuments,
      selectESignatureSummaryForActiveUser,
      (_state: WaiversRootState, {profile}: GroupInputs) => profile,
      (_state: WaiversRootState, {acceptsCachedData}: GroupInputs) => acceptsCachedData,
    ],
    (loadedData, documents, summary, profile, acceptsCachedData) => {
      const communityId = profile?.communityId ?? ''
      const unsigned = findUnsigned({documents: documents[communityId], profile, summary})
      if (loadedData?.summary && loadedData.documentsOf[communityId]) return unsigned
      const hadSignedAll = documents[communityId] !== undefined && unsigned.length === 0
      return acceptsCachedData && hadSignedAll ? unsigned : undefined
    },
  )
