import {randomUuid} from '@/model/device/randomUuid'
import type {MessageFlagsRecord, PollOptionRecord, PollRecord} from '@/model/chat/chatRecords'

/** Conversations that are stored by thread id are identified by `chatId`, others also by their group. */
type PollParent = {chatId: string} | {communityId: string; threadId: string}

type PollDraft = {options: readonly string[]; question: string}

export const listPollErrors = ({options, question}: PollDraft) => ({
  options: options.filter(Boolean).length < 2,
  question: !question,
})

/** Creates the record of a poll without its empty options. */
export const makePoll = (
  {options, question}: PollDraft,
  parent: PollParent,
  flags: MessageFlagsRecord = {},
): PollRecord => {
  const filled = options
    .filter(Boolean)
    .map((text, index): [string, PollOptionRecord] => [
      randomUuid(),
      {order: index + 1, text, votes: 0},
    ])
  return {
    ...parent,
    ...(Object.keys(flags).length > 0 && {flags}),
    options: Object.fromEntries(filled),
    question,
  }
}
