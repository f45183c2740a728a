import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {useContext, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import type {PollRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext, ChatScreenScrollContext} from '@/model/chat/ChatScreenContext'
import {ChatPollLoaded} from '@/model/chat/threadsActions'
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
  const {t} = useTranslation()
  const {threadId, threadType, userId} = useContext(ChatScreenContext)
  const scrollRef = useContext(ChatScreenScrollContext)
  // The same one at every attempt: a lost answer must not make two polls.
  const [pollId] = useState(randomUuid)

  const create = useApiCreateMutation<unknown, PollPayload>({
    networkMode: 'always',
    onError: error => {
      // Others have answered the first try already: it stands in the chat as they read it.
      if (error.code === 'already-exists') return finish()
      showToast({Icon: CircleAlert, text: t(refusalKey(error) ?? 'shared:genericErrorShort')})
      logger.logError(error, 'Failed to create poll')
    },
    onMutate: () => logger.logEvent(AnalyticsEvent.Poll_Created, {pollId, threadId, threadType}),
    onSuccess: (_, {poll}) => {
      const shown = {...poll, createdAt: Date.now(), createdBy: userId}
      dispatch(ChatPollLoaded({poll: shown, pollId, threadId}))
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
