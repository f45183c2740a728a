import {isSupportedCountry} from '@/model/auth/phoneVerification/number/countryTable'
import {DAY} from '@/model/time/durations'

type NudgeState = {
  accountCreatedAt: number
  authPhoneNumber: string
  country: string
  /** How often and when the dialog was shown; undefined before the first time. */
  impressions?: {count?: number; lastTimestamp?: number}
  impressionsLoaded: boolean
  isTestBuild: boolean
  userId: string
}

const maxImpressions = 5
export const nudgeInterval = 3 * DAY

/** Whether to ask the user for a phone number. `cutOff` is `nudgeInterval` before now. */
export const isNudgeDue = (state: NudgeState, cutOff: number) => {
  const {count = 0, lastTimestamp = 0} = state.impressions ?? {}
  return (
    !state.isTestBuild &&
    state.userId !== '' &&
    state.authPhoneNumber === '' &&
    isSupportedCountry(state.country) &&
    state.impressionsLoaded &&
    state.accountCreatedAt <= cutOff &&
    count < maxImpressions &&
    lastTimestamp <= cutOff
  )
}
