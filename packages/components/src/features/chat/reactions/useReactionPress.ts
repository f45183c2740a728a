import {useContext} from 'react'
import {useStore} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import type {MessageRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import type {ReactionChoice} from '@/model/chat/reactions/ReactionChoice'
import {type MessageReaction, ReactionEntityType} from '@/model/chat/reactions/reactionRecords'
import {
  ACTION_CLEAR_SYMBOL_FOR_USER,
  ACTION_REACTIONS_REMOVED,
  ACTION_REACTIONS_UPDATED,
} from '@/model/chat/reactions/reactionsActions'
import {
  MessageReactionsSelector,
  type ReactionsRootState,
} from '@/model/chat/reactions/reactionsSelectors'
import {resolveTonelessSymbol} from '@/model/chat/reactions/skinTones'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {FirebaseFunctionsErrorWasHandled} from '@/model/data/calls/FirebaseFunctionsError'
import {createKeyedQueue} from '@/model/data/createKeyedQueue'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

/** Sends the reactions to a message one after the other, so that the last press wins on a slow connection. */
const runInOrder = createKeyedQueue()
const send = (messageId: string, call: () => Promise<unknown>) => runInOrder(messageId, call)

/** Adds or removes the user's reaction as an optimistic update, which is reverted if the request fails. */
export const useReactionPress = () => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const store = useStore<ReactionsRootState>()
  const {t} = useTranslation()
  const {threadId, threadType, userId} = useContext(ChatScreenContext)

  const add = async (entityId: string, {symbol, tone}: ReactionChoice) => {
    const id = randomUuid()
    const reaction: MessageReaction = {
      createdAt: Date.now(),
      entityId,
      entityType: ReactionEntityType.MESSAGE,
      symbol,
      ...(tone && {tone}),
    }
    const ownReaction = {...reaction, userId}
    dispatch(ACTION_REACTIONS_UPDATED({isLocal: true, reactions: {[id]: ownReaction}, threadId}))
    try {
      await send(entityId, () =>
        FirebaseFunctionsCallable({
          logger,
          name: 'api-create',
          payload: {...reaction, aggregatorId: threadId, id, type: 'reaction'},
        }),
      )
    } catch (error) {
      dispatch(ACTION_REACTIONS_REMOVED({reactions: [[id, ownReaction]], threadId}))
      throw error
    }
  }

  const remove = async (entityId: string, {symbol}: ReactionChoice) => {
    const currentReactions = MessageReactionsSelector(store.getState(), threadId, entityId) ?? {}
    const toneless = resolveTonelessSymbol(symbol)
    const removedReactions = Object.entries(currentReactions).filter(
      ([, reaction]) =>
        reaction.userId === userId && resolveTonelessSymbol(reaction.symbol) === toneless,
    )
    dispatch(ACTION_CLEAR_SYMBOL_FOR_USER({entityId, symbol, threadId, userId}))
    const entity = {entityId, entityType: ReactionEntityType.MESSAGE}
    try {
      await send(entityId, () =>
        FirebaseFunctionsCallable({
          logger,
          name: 'api-remove',
          payload: {...entity, aggregatorId: threadId, symbol, type: 'my-reactions'},
        }),
      )
    } catch (error) {
      const reactions = Object.fromEntries(
        removedReactions.map(([id, reaction]) => [id, {...reaction, ...entity}]),
      )
      dispatch(ACTION_REACTIONS_UPDATED({reactions, threadId}))
      throw error
    }
  }

  return async ({key: messageId}: MessageRecord, source: string, choice: ReactionChoice) => {
    if (!messageId) return
    const {isActive, symbol} = choice
    logger.logEvent(AnalyticsEvent.Reactions_Reaction_Pressed, {
      ...choice,
      context: 'chat',
      messageId,
      source,
      threadId,
    })
    const properties = {context: 'message', messageId, symbol, threadId, threadType}
    try {
      await (isActive ? remove(messageId, choice) : add(messageId, choice))
      const done = isActive ? AnalyticsEvent.REACTIONS_REMOVE : AnalyticsEvent.REACTIONS_ADD
      logger.logEvent(done, properties)
    } catch (error) {
      logger.logError(error, 'Failed to update reaction', properties)
      if (FirebaseFunctionsErrorWasHandled(error)) return
      showSnackbar({text: t('shared:genericError'), variant: 'danger'})
    }
  }
}
