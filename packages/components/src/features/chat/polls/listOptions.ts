import type {PollRecord} from '@/model/chat/chatRecords'

/** Lists a poll's options in their original order. */
export const listOptions = ({options = {}}: PollRecord) =>
  Object.entries(options)
    .map(([optionId, {order = 0, text = ''}]) => ({optionId, order, text}))
    .sort((one, other) => one.order - other.order)
