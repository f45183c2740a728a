import {createAction, createReducer, createSelector, isAnyOf} from '@reduxjs/toolkit'
import {isEqual} from 'es-toolkit/predicate/isEqual'
import {SigningOutAction} from '@/model/auth/authActions'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import {CommunityScopedDeletionsLoaded} from '@/model/groups/groupsActions'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import type {PageRecord} from './pageRecord'

type DocumentsState = {
  /** All loaded pages by id. */
  FIELD_ALL_DOCUMENTS?: Record<string, PageRecord>
  /** Ids of the pages that each group lists. */
  FIELD_DOCUMENTS_BY_COMMUNITY?: Record<string, Record<string, true>>
  /** Pages that no longer exist in the database. */
  missing?: Record<string, true>
}
export type DocumentsRootState = {documents: DocumentsState}

export const ACTION_SET_DOCUMENT = createAction<{
  document: PageRecord | null
  documentId: string
}>('documents/ACTION_SET_DOCUMENT')

/** The complete list of a group's pages. Pages that are no longer in it were removed. */
export const CommunityDocumentsListed = createAction<{
  communityId: string
  documentIds: readonly string[]
}>('documents/CommunityDocumentsListed')

const initialState: DocumentsState = {FIELD_ALL_DOCUMENTS: {}, FIELD_DOCUMENTS_BY_COMMUNITY: {}}

export const DocumentsReducer = createReducer(initialState, builder =>
  builder
    .addCase(ACTION_SET_DOCUMENT, (state, {payload: {document, documentId}}) => {
      const all = (state.FIELD_ALL_DOCUMENTS ??= {})
      const missing = (state.missing ??= {})
      if (document) {
        all[documentId] = {...document, id: documentId}
        delete missing[documentId]
      } else {
        delete all[documentId]
        missing[documentId] = true
      }
    })
    .addCase(CommunityDocumentsListed, (state, {payload: {communityId, documentIds}}) => {
      const lists = (state.FIELD_DOCUMENTS_BY_COMMUNITY ??= {})
      const list = Object.fromEntries(documentIds.map(id => [id, true as const]))
      if (!isEqual(lists[communityId], list)) lists[communityId] = list
    })
    .addCase(CommunityScopedDeletionsLoaded, (state, {payload: {communityId, deletions}}) => {
      const list = state.FIELD_DOCUMENTS_BY_COMMUNITY?.[communityId]
      for (const {documentId, type} of Object.values(deletions ?? {})) {
        if (type === 'DOCUMENT' && documentId && list) delete list[documentId]
      }
    })
    .addCase(AppColdStart, state => {
      const lists = Object.values(state.FIELD_DOCUMENTS_BY_COMMUNITY ?? {})
      for (const id of Object.keys(state.FIELD_ALL_DOCUMENTS ?? {})) {
        if (!lists.some(list => list[id])) delete state.FIELD_ALL_DOCUMENTS?.[id]
      }
      delete state.missing
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)

const noPages: Record<string, PageRecord> = {}
const noLists: Record<string, Record<string, true>> = {}

export const selectAllPages = ({documents}: DocumentsRootState) =>
  documents.FIELD_ALL_DOCUMENTS ?? noPages
export const selectOnePage = (state: DocumentsRootState, pageId: string) =>
  selectAllPages(state)[pageId] ?? null
export const selectIsPageMissing = ({documents}: DocumentsRootState, pageId: string) =>
  documents.missing?.[pageId] === true
export const selectPagesByCommunity = ({documents}: DocumentsRootState) =>
  documents.FIELD_DOCUMENTS_BY_COMMUNITY ?? noLists

/** Sorted by last change, newest first. */
export const selectActiveCommunityPages = createSelector(
  (state: CommunitiesRootState & DocumentsRootState) =>
    selectPagesByCommunity(state)[selectActiveCommunityId(state)],
  selectAllPages,
  (list, pages) =>
    Object.keys(list ?? {})
      .flatMap(id => pages[id] ?? [])
      .toSorted(
        (one, other) => (other.lastModifiedTimestamp ?? 0) - (one.lastModifiedTimestamp ?? 0),
      ),
)
