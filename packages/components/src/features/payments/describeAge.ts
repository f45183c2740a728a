import {getAbbreviatedLastActivityString} from '@/model/chat/chatTimes'
import {formatDay} from '@/model/payments/dayTexts'

/** How long ago something happened; its day where that is months ago. */
export const describeAge = (now: number, time = 0) =>
  getAbbreviatedLastActivityString(now, time) || (time ? formatDay(time) : '')
