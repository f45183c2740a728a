import {randomUuid} from '@/model/device/randomUuid'
import type {MessageFlagsRecord, PollOptionRecord, PollRecord} from '@/model/chat/chatRecords'

/** Where a poll is asked: in a chat that is kept under its own id, or in a group's topic. */
type PollPlace = {chatId: string} | {communityId: string; threadId: string}

type PollDraft = {options: readonly string[]; question: string}

export const listPollErrors = ({options, question}: PollDraft) => ({
  options: options.filter(Boolean).length < 2,
  question: !question,
})

/** Options that nobody has filled in are left out. */
export const makePoll = (
  {options, question}: PollDraft,
  place: PollPlace,
  flags: MessageFlagsRecord = {},
): PollRecord => {
  const filled = options
    .filter(Boolean)
    .map((text, index): [string, PollOptionRecord] => [
      randomUuid(),
      {order: index + 1, text, votes: 0},
    ])
  return {
    ...place,
    ...(Object.keys(flags).length > 0 && {flags}),
    options: Object.fromEntries(filled),
    question,
  }
}
