import {useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {useApiCreateMutation} from '@/model/data/calls/apiQueries'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import type {GroupAssistantMessage, ShownEntry} from './GroupAssistantMessage'

type Reply = {message?: GroupAssistantMessage; threadId?: string}

/** One visit's questions and answers, the oldest first; the next visit starts anew. */
export const useAssistantConversation = (communityId: string) => {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const userId = useSelector(selectActiveUserId)
  const [entries, setEntries] = useState<readonly ShownEntry[]>([])
  const [text, setText] = useState('')
  const threadId = useRef('')
  const {isPending, mutateAsync: ask} = useApiCreateMutation<Reply>({
    // Offline, a question would wait and be asked later by itself.
    networkMode: 'always',
  })

  const send = async () => {
    if (text === '' || isPending) return
    const question: ShownEntry = {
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
      // What was typed meanwhile stays too.
      setText(current => [text, current].filter(Boolean).join('\n'))
      showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
    }
  }
  return {entries, isPending, send, setText, text}
}
