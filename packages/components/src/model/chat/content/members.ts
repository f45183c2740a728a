import {attachListener} from '@/model/data/database/attachListener'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {ThreadListeners} from '@/model/data/database/Listeners'
import type {AppThunk} from '@/model/store/thunk'
import type {ChatMembersRecord, ThreadMember} from '../chatRecords'
import {ACTION_UPDATE_THREAD, ACTION_UPDATE_THREAD_MEMBERS} from '../threadsActions'

/** Listens to the members of a chat that isn't a topic. */
export const AttachChatMembersListener =
  (threadId: string): AppThunk =>
  dispatch =>
    attachListener(
      ThreadListeners,
      'MEMBERS',
      threadId,
      () => FirebaseDatabase().ref(databasePath`/chatMembers/${threadId}`),
      {
        value: snapshot => {
          const record = snapshot.val<ChatMembersRecord>()
          if (!record) return
          const {chatType: threadType, members, roleIds} = record
          const thread = {roleIds, ...(threadType && {threadType})}
          dispatch(ACTION_UPDATE_THREAD({communityId: '', thread, threadId}))
          dispatch(ACTION_UPDATE_THREAD_MEMBERS({members, threadId}))
        },
      },
    )

/** Listens to the members of a topic. */
export const attachThreadMembersListener =
  (communityId: string, threadId: string): AppThunk =>
  dispatch =>
    attachListener(
      ThreadListeners,
      'MEMBERS',
      threadId,
      () => FirebaseDatabase().ref(databasePath`/threadMembers/${communityId}/${threadId}`),
      {
        value: snapshot => {
          const members = snapshot.val<Record<string, ThreadMember>>()
          if (members) dispatch(ACTION_UPDATE_THREAD_MEMBERS({members, threadId}))
        },
      },
    )
