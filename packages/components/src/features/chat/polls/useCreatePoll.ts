import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {useContext, useState} from 'react'
import {useStore} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import type {PollRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext, ChatScreenScrollContext} from '@/model/chat/ChatScreenContext'
import {ChatPollLoaded} from '@/model/chat/threadsActions'
import {AllThreadPollsSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {useApiCreateMutation} from '@/model/data/calls/apiQueries'
import {refusalKey} from '@/model/data/calls/refusals'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {useFullScreenToast} from '@/ui/overlays/useFullScreenToast'

type PollPayload = {poll: PollRecord; pollId: string; type: 'poll'}

export const useCreatePoll = (onCreated: () => void) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showToast = useFullScreenToast()
  const store = useStore<ThreadsRootState>()
  const {t} = useTranslation()
  const {threadId, threadType, userId} = useContext(ChatScreenContext)
  const scrollRef = useContext(ChatScreenScrollContext)
  // Reused when the user retries: if only the response was lost, the poll must not be created twice.
  const [pollId] = useState(randomUuid)

  const create = useApiCreateMutation<unknown, PollPayload>({
    networkMode: 'always',
    onError: error => {
      // The first attempt created the poll, and it can't be replaced because members have voted.
      if (error.code === 'already-exists') return finish()
      showToast({Icon: CircleAlert, text: t(refusalKey(error) ?? 'shared:genericErrorShort')})
      logger.logError(error, 'Failed to create poll')
    },
    onMutate: () => logger.logEvent(AnalyticsEvent.Poll_Created, {pollId, threadId, threadType}),
    onSuccess: (_, {poll}) => {
      // The stored poll, which has the server's time, often arrives before the response.
      if (!AllThreadPollsSelector(store.getState())[threadId]?.[pollId]) {
        const shown = {...poll, createdAt: Date.now(), createdBy: userId}
        dispatch(ChatPollLoaded({poll: shown, pollId, threadId}))
      }
      finish()
    },
  })
  const finish = () => {
    onCreated()
    scrollRef.current?.scrollToBottom()
  }
  return {
    createPoll: (poll: PollRecord) => create.mutate({poll, pollId, type: 'poll'}),
    isBusy: create.isPending,
  }
}
