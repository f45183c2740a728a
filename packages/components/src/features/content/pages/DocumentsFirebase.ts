import {IncrementUserInteraction} from '@/model/analytics/counters'
import {selectActiveUserId, type AuthRootState} from '@/model/auth/authSelectors'
import {
  ACTION_SET_DOCUMENT,
  CommunityDocumentsListed,
  type DocumentsRootState,
  selectOnePage,
} from '@/model/content/pages/documentsSlice'
import type {PageFields, PageRecord} from '@/model/content/pages/pageRecord'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners} from '@/model/data/database/Listeners'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import type {AppThunk} from '@/model/store/thunk'

const getPath = (pageId: string) => databasePath`/documents/${pageId}`
const reference = (pageId: string) => FirebaseDatabase().ref(getPath(pageId))

/** Reads and writes a group's pages. The list of page ids is updated by the back end. */
export const DocumentsFirebase = {
  attachOneDocumentListener:
    (documentId: string): AppThunk<void, DocumentsRootState> =>
    (dispatch, getState) =>
      attachListener(
        Listeners,
        'DOCUMENTS',
        documentId,
        () => reference(documentId),
        {
          value: snapshot =>
            dispatch(ACTION_SET_DOCUMENT({document: snapshot.val<PageRecord>(), documentId})),
        },
        () => {
          // A page that the user may not read counts as missing, unless it has already been loaded.
          if (selectOnePage(getState(), documentId)) return
          dispatch(ACTION_SET_DOCUMENT({document: null, documentId}))
        },
      ),

  AttachListenersForCommunity:
    (communityId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'DOCUMENTS_COMMUNITY_DOCUMENTS',
        communityId,
        () => FirebaseDatabase().ref(databasePath`/communityContent/${communityId}/documents`),
        {
          value: snapshot => {
            const documentIds = Object.keys(snapshot.val<object>() ?? {})
            for (const id of documentIds) dispatch(DocumentsFirebase.attachOneDocumentListener(id))
            dispatch(CommunityDocumentsListed({communityId, documentIds}))
          },
        },
      ),

  Create:
    (pageId: string, fields: PageFields): AppThunk<Promise<void>, AuthRootState> =>
    async (dispatch, getState) => {
      const ownerId = selectActiveUserId(getState())
      const now = FirebaseServerTimestamp()
      await writeWhileConnected(() =>
        reference(pageId).set({
          ...fields,
          creationTimestamp: now,
          lastModifiedTimestamp: now,
          ownerId,
        }),
      )
      void dispatch(IncrementUserInteraction('Document_Create'))
    },

  Update: (pageId: string, fields: Partial<PageFields>, baseValues: Partial<PageFields>) =>
    writeIfUnchanged(
      getPath(pageId),
      {...fields, lastModifiedTimestamp: FirebaseServerTimestamp()},
      baseValues,
    ),

  Delete:
    (documentId: string): AppThunk<Promise<void>> =>
    async dispatch => {
      await writeWhileConnected(() => reference(documentId).set(null))
      dispatch(ACTION_SET_DOCUMENT({document: null, documentId}))
    },
}
