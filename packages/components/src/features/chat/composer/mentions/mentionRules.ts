import type {MessageMentions} from '@/model/chat/chatRecords'
import {splitMentions, type TextPart} from '../../bubbles/splitMentions'

/** The command that stands among the mentions and asks for everybody. */
export const announceCommand = 'announce'

/**
 * What follows an at-sign up to the caret, and so asks for somebody; empty if nothing does. A Japanese
 * keyboard writes the sign and the blank wide.
 */
export const getCurrentTriggerKeyword = (text: string, caret: number) =>
  /(?:^|[^A-Za-z0-9_])([@＠][A-Za-z \u3000\u3005-\u9fff]*)$/.exec(text.slice(0, caret))?.[1] ?? ''

/** The text in pieces, and the ids of those whose names it no longer holds whole. */
export const TokenizeMentions = (
  text: string,
  mentions: MessageMentions,
): [tokens: TextPart[], goneIds: string[]] => {
  const tokens = splitMentions(text, mentions)
  const names = new Set(tokens.flatMap(token => (token.userId ? [token.text] : [])))
  // Two people may bear one name: it then stands for both.
  const goneIds = Object.keys(mentions).filter(id => !names.has(`@${mentions[id]?.fullName}`))
  return [tokens, goneIds]
}
