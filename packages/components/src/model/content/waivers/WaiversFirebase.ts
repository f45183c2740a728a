import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {Listeners} from '@/model/data/database/Listeners'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'
import {readWhileConnected} from '@/model/data/database/writeWhileConnected'
import type {AppThunk} from '@/model/store/thunk'
import type {
  ESignature,
  ESignatureSummary,
  ESignDocument,
  GroupESignatureSummary,
} from './waiverRecords'
import {
  ESignatureLoaded,
  GroupESignatureSummaryLoaded,
  GroupsESignDocumentsLoaded,
  UserESignatureSummaryLoaded,
} from './waiversSlice'

const signatureTimeout = 30_000

export const WaiversFirebase = {
  /** Rejects when offline. */
  LoadESignature:
    (signatureId: string): AppThunk<Promise<void>> =>
    async dispatch => {
      if (!signatureId) return
      const eSignature = await readWhileConnected(async () =>
        (
          await FirebaseDatabase()
            .ref(databasePath`/eSignatures/${signatureId}`)
            .once('value')
        ).val<ESignature>(),
      )
      if (eSignature) dispatch(ESignatureLoaded({eSignature, signatureId}))
    },

  /**
   * Signs the waiver with the text that was shown. The back end refuses if the text has changed
   * since.
   */
  SaveESignature: async (
    communityId: string,
    {body = '', documentId = '', title = '', version = 0}: ESignDocument,
    logger: LoggingService,
  ) => {
    if (!communityId || !documentId) throw new Error('invalid params')
    await FirebaseFunctionsCallable({
      logger,
      name: 'waivers-saveESignature',
      options: {timeout: signatureTimeout},
      payload: {communityId, document: {body, title, version}, documentId},
    })
  },

  /** Updates only the given fields. */
  SaveESignDocument: ({
    asRead,
    communityId,
    document,
    documentId,
  }: {
    asRead: ESignDocument
    communityId: string
    document: Record<string, unknown>
    documentId: string
  }) =>
    writeIfUnchanged(
      databasePath`/eSignDocuments/byCommunity/${communityId}/${documentId}`,
      document,
      asRead,
    ),

  GroupESignDocumentListener:
    (communityId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'ESIGN_DOCUMENTS',
        communityId,
        () => FirebaseDatabase().ref(databasePath`/eSignDocuments/byCommunity/${communityId}`),
        {
          value: snapshot =>
            dispatch(
              GroupsESignDocumentsLoaded({
                communityId,
                documents: snapshot.val<Record<string, ESignDocument>>(),
              }),
            ),
        },
      ),

  AttachListenerForESignatureSummaryByGroup:
    (communityId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'ESIGNATURE_SUMMARY_FOR_GROUP',
        communityId,
        () => FirebaseDatabase().ref(databasePath`/eSignatureSummaries/byGroup/${communityId}`),
        {
          value: snapshot =>
            dispatch(
              GroupESignatureSummaryLoaded({
                communityId,
                summary: snapshot.val<GroupESignatureSummary>() ?? {},
              }),
            ),
        },
      ),

  AttachListenerForESignatureSummaryByUser:
    (userId: string): AppThunk =>
    dispatch =>
      attachListener(
        Listeners,
        'ESIGNATURE_SUMMARY_FOR_USER',
        userId,
        () => FirebaseDatabase().ref(databasePath`/eSignatureSummaries/byUser/${userId}`),
        {
          value: snapshot =>
            dispatch(UserESignatureSummaryLoaded(snapshot.val<ESignatureSummary>() ?? {})),
        },
      ),
}
