import {getAbbreviatedLastActivityString} from '@/model/chat/chatTimes'
import {formatDay} from '@/model/payments/dayTexts'

/** How long ago something happened, or its date if that was months ago. */
export const describeAge = (now: number, time = 0) =>
  getAbbreviatedLastActivityString(now, time) || (time ? formatDay(time) : '')
