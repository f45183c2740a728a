import type {PollRecord} from '@/model/chat/chatRecords'

/** As they were written, whatever their ids. */
export const listOptions = ({options = {}}: PollRecord) =>
  Object.entries(options)
    .map(([optionId, {order = 0, text = ''}]) => ({optionId, order, text}))
    .sort((one, other) => one.order - other.order)
