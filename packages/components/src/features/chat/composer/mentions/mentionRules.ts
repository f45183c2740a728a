import type {MessageMentions} from '@/model/chat/chatRecords'
import {splitMentions, type TextPart} from '../../bubbles/splitMentions'

/** Suggested like a user, but mentions all members. */
export const announceCommand = 'announce'

/**
 * The text from the last "@" to the caret if it may be the start of a mention, otherwise ''. Also accepts
 * Japanese and Korean names, and the full-width "@" and space of Japanese keyboards.
 */
export const getCurrentTriggerKeyword = (text: string, caret: number) =>
  /(?:^|[^A-Za-z0-9_])([@＠][A-Za-z \u3000\u3005-\u9fff\uac00-\ud7a3\uf900-\ufaff]*)$/.exec(
    text.slice(0, caret),
  )?.[1] ?? ''

/** Splits a text at its mentions, and returns the ids of mentions whose full name it no longer contains. */
export const TokenizeMentions = (
  text: string,
  mentions: MessageMentions,
): [tokens: TextPart[], goneIds: string[]] => {
  const tokens = splitMentions(text, mentions)
  const names = new Set(tokens.flatMap(token => (token.userId ? [token.text] : [])))
  // If two users have the same name, the text keeps both mentions.
  const removedIds = Object.keys(mentions).filter(id => !names.has(`@${mentions[id]?.fullName}`))
  return [tokens, removedIds]
}
