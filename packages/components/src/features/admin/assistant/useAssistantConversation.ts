import {useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {useApiCreateMutation} from '@/model/data/calls/apiQueries'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import type {GroupAssistantMessage, ConversationEntry} from './GroupAssistantMessage'

type Reply = {message?: GroupAssistantMessage; threadId?: string}

/** Questions and answers since the screen was opened, oldest first. They aren't stored. */
export const useAssistantConversation = (communityId: string) => {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const userId = useSelector(selectActiveUserId)
  const [entries, setEntries] = useState<readonly ConversationEntry[]>([])
  const [text, setText] = useState('')
  const threadId = useRef('')
  const {isPending, mutateAsync: ask} = useApiCreateMutation<Reply>({
    // By default, React Query would pause the request while offline and send it later.
    networkMode: 'always',
  })

  const send = async () => {
    if (text === '' || isPending) return
    const question: ConversationEntry = {
      content: text,
      createdAt: Date.now(),
      key: randomUuid(),
      role: 'user',
      userId,
    }
    setEntries(current => [...current, question])
    setText('')
    try {
      const reply = await ask({
        communityId,
        content: text,
        threadId: threadId.current,
        type: 'groupSearchMessage',
      })
      threadId.current = reply?.threadId ?? threadId.current
      const message = reply?.message
      if (message) setEntries(current => [...current, {...message, key: randomUuid()}])
      logger.logEvent(AnalyticsEvent.GroupAssistant_SendMessage)
    } catch {
      setEntries(current => current.filter(entry => entry !== question))
      // Keeps text that the user has typed meanwhile.
      setText(current => [text, current].filter(Boolean).join('\n'))
      showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
    }
  }
  return {entries, isPending, send, setText, text}
}
