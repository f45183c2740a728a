import {MINUTE} from '@/model/time/durations'

export const SendState = {ERROR: 3, STARTED: 1, SUCCESS: 2, UNKNOWN: 0} as const
export type SendState = (typeof SendState)[keyof typeof SendState]

export type ContentSendStateRecord = {state?: SendState; timestamp?: number}

export const ContentLoadState = {LOADED: 1, LOADING: 0} as const
export type ContentLoadState = (typeof ContentLoadState)[keyof typeof ContentLoadState]

/** Counts a send as failed after 3 minutes without a result. */
export const resolveSendState = (record?: ContentSendStateRecord | null): SendState => {
  const {state = SendState.UNKNOWN, timestamp = 0} = record ?? {}
  const hasTimedOut = Date.now() - timestamp >= 3 * MINUTE
  return state === SendState.STARTED && hasTimedOut ? SendState.ERROR : state
}
