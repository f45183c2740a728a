import {pick} from 'es-toolkit/object/pick'
import {useContext} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import type {MessageFlagsRecord, MessageMentions, MessageRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {
  FirebaseAddMessageToCommunityChat,
  FirebaseAddMessageToPrivateChat,
  type NewMessage,
} from '@/model/chat/sendMessage'
import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import {useAppDispatch} from '@/model/store/useAppDispatch'

const resentFields = ['content', 'flags', 'image', 'mentions', 'replyToMessageId'] as const

type SendingOptions = {
  flags?: MessageFlagsRecord
  replyToMessageId?: string
}

/** Removes parentheses around mentions, which are already set apart by bold text. */
const withoutParentheses = (text: string) => text.replaceAll(/\((@[^@]+?)\)/g, '$1')

/** Sends messages. Rejects if the message wasn't stored. */
export const useSendMessage = () => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {communityId, threadId, threadSubType, threadType, userId} = useContext(ChatScreenContext)

  const send = (id: string, message: NewMessage) => {
    const rest = [id, message, logger] as const
    return dispatch(
      ThreadTypeUtils.UsesChatCollections(threadType)
        ? FirebaseAddMessageToPrivateChat(threadId, ...rest)
        : FirebaseAddMessageToCommunityChat(communityId, threadId, ...rest),
    )
  }

  return {
    /** Keeps the id, so that the message isn't stored twice if only the response was lost. */
    resend: (messageId: string, message: MessageRecord) =>
      send(messageId, {...pick(message, resentFields), ownerId: userId}),
    sendText: (
      text: string,
      mentions: MessageMentions,
      {flags, replyToMessageId}: SendingOptions = {},
    ) => {
      const isMentioning = Object.keys(mentions).length > 0
      const messageId = randomUuid()
      const properties = {messageId, threadId, threadSubType, threadType}
      logger.logEvent(AnalyticsEvent.Chat_NewMessage, {...flags, ...properties})
      void dispatch(IncrementUserInteraction('Chat_NewMessage'))
      const message: NewMessage = {
        content: (isMentioning ? withoutParentheses(text) : text).trim(),
        ...(flags && Object.keys(flags).length > 0 && {flags}),
        mentions: isMentioning ? mentions : null,
        ownerId: userId,
        ...(replyToMessageId && {replyToMessageId}),
      }
      return send(messageId, message)
    },
  }
}
