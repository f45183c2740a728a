import {isSupportedCountry} from '@/model/auth/phoneVerification/number/countryTable'
import {DAY} from '@/model/time/durations'

type NudgeFacts = {
  accountCreatedAt: number
  authPhoneNumber: string
  country: string
  /** How often the offer was shown, and when last; absent before the first time. */
  impressions?: {count?: number; lastTimestamp?: number}
  impressionsLoaded: boolean
  isTestBuild: boolean
  userId: string
}

const maxImpressions = 5
export const nudgeRest = 3 * DAY

/** Whether somebody is offered to verify a phone number; `cutOff` lies one rest before now. */
export const isNudgeDue = (facts: NudgeFacts, cutOff: number) => {
  const {count = 0, lastTimestamp = 0} = facts.impressions ?? {}
  return (
    !facts.isTestBuild &&
    facts.userId !== '' &&
    facts.authPhoneNumber === '' &&
    isSupportedCountry(facts.country) &&
    facts.impressionsLoaded &&
    facts.accountCreatedAt <= cutOff &&
    count < maxImpressions &&
    lastTimestamp <= cutOff
  )
}
