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

const pathOf = (pageId: string) => databasePath`/documents/${pageId}`
const reference = (pageId: string) => FirebaseDatabase().ref(pathOf(pageId))

/** A group's pages. The back end keeps the list; the app writes the pages themselves. */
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
          // A page of somebody else's group is as good as none; one that is held here stays.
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

  Update: (pageId: string, fields: Partial<PageFields>, asRead: Partial<PageFields>) =>
    writeIfUnchanged(
      pathOf(pageId),
      {...fields, lastModifiedTimestamp: FirebaseServerTimestamp()},
      asRead,
    ),

  Delete:
    (documentId: string): AppThunk<Promise<void>> =>
    async dispatch => {
      await writeWhileConnected(() => reference(documentId).set(null))
      dispatch(ACTION_SET_DOCUMENT({document: null, documentId}))
    },
}
