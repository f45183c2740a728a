import {
  GetReactionLabel,
  REACTION_UNKNOWN,
} from '../../../../components/src/model/chat/reactions/legacyReactions.ts'
import {AllReactionTones} from '../../../../components/src/model/chat/reactions/skinTones.ts'
import {isDirectChatClosed} from '../../chat/chatRights.ts'
import {messagePath} from '../../chat/threads.ts'
import type {Message} from '../../chat/threads.ts'
import {permissionDenied, FunctionError} from '../../FunctionError.ts'
import {readId, readNumber, readText} from '../callable.ts'
import type {Callables} from '../callable.ts'
import {requireThread} from './requireThread.ts'
import type {CallerThreadAccess} from './requireThread.ts'

type Reaction = {
  createdAt?: number
  entityId?: string
  messageId?: string
  reactionType?: number
  symbol?: string
  userId?: string
}

const listOwnReactions = ({database, person, threadId}: CallerThreadAccess, messageId: string) =>
  Object.entries(database.read<Record<string, Reaction>>(`reactions/${threadId}`) ?? {}).filter(
    ([, reaction]) =>
      reaction.userId === person.userId && (reaction.entityId ?? reaction.messageId) === messageId,
  )

/** Returns the ids of the user's reactions to a message with the given emoji. */
function findReactions(access: CallerThreadAccess, messageId: string, symbol: string) {
  const ownReactions = listOwnReactions(access, messageId)
  // Older versions stored reactions as numbers and displayed only the newest one. All of them are
  // removed together, because otherwise the previous one would appear.
  const numbers = ownReactions
    .filter(([, reaction]) => !reaction.symbol)
    .toSorted(([, one], [, other]) => (other.createdAt ?? 0) - (one.createdAt ?? 0))
  const isShown = GetReactionLabel(numbers[0]?.[1].reactionType ?? REACTION_UNKNOWN) === symbol
  const symbols = ownReactions.filter(([, reaction]) => reaction.symbol === symbol)
  return [...symbols, ...(isShown ? numbers : [])].map(([id]) => id)
}

/** Rejects other text, which would be a message that can't be deleted. */
const isEmoji = (symbol: string) =>
  /^[\p{Emoji}\p{Emoji_Component}]+$/u.test(symbol) &&
  /\p{Extended_Pictographic}|\p{Regional_Indicator}|\u20e3/u.test(symbol)

/** Per user and message. Thousands would freeze the app for everybody who opens the conversation. */
const maxReactions = 50

export const reactionCreateTypes = {
  reaction: (payload, call) => {
    const access = requireThread(payload, call, 'aggregatorId')
    const {database, person, thread, threadId} = access
    if (isDirectChatClosed(access))
      throw permissionDenied('The other user has blocked the caller, or left')
    const {entityType, tone} = payload
    const symbol = readText(payload, 'symbol')
    const isSymbol = [...symbol].length <= 12 && isEmoji(symbol)
    const isTone =
      tone === undefined || tone === null || AllReactionTones.some(known => known === tone)
    if (!isSymbol || !isTone || entityType !== 'message') {
      throw new FunctionError('invalid-argument', 'The reaction is invalid')
    }
    const entityId = readId(payload, 'entityId')
    const message = database.read<Message>(`${messagePath(threadId, thread)}/${entityId}`)
    if (!message || message.deleted)
      throw new FunctionError('not-found', 'There is no such message')
    const path = `reactions/${threadId}/${readId(payload, 'id')}`
    const existing = database.read<{userId?: string}>(path)
    if (existing && existing.userId !== person.userId) throw permissionDenied('The id is taken')
    const now = Date.now()
    const reaction = {
      createdAt: Math.min(readNumber(payload, 'createdAt') || now, now),
      entityId,
      entityType,
      symbol,
      tone,
      userId: person.userId,
    }
    // Replaces the same reaction from another device, or from a repeated press.
    const repeated = findReactions(access, entityId, symbol).map(id => [
      `reactions/${threadId}/${id}`,
      null,
    ])
    if (listOwnReactions(access, entityId).length - repeated.length >= maxReactions)
      throw new FunctionError('resource-exhausted', 'The caller has too many reactions here')
    database.write({...Object.fromEntries(repeated), [path]: reaction})
    return null
  },
} satisfies Callables

export const reactionRemoveTypes = {
  'my-reactions': (payload, call) => {
    const access = requireThread(payload, call, 'aggregatorId')
    const {database, threadId} = access
    const reactionIds = findReactions(
      access,
      readId(payload, 'entityId'),
      readText(payload, 'symbol'),
    )
    database.write(Object.fromEntries(reactionIds.map(id => [`reactions/${threadId}/${id}`, null])))
    return null
  },
} satisfies Callables
