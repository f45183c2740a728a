import {useState} from 'react'
import {useSelector} from 'react-redux'
import {selectUserInteractionsLoaded} from '@/model/analytics/userEventsSelectors'
import {selectAuthPhoneNumber} from '@/model/auth/authSelectors'
import {
  selectActiveUserCommunityIds,
  selectActiveUserEmail,
} from '@/model/auth/settings/userSettingsSelectors'
import {WEEK} from '@/model/time/durations'
import {useDismissableTipEligibility} from '@/ui/tips/useDismissableTipEligibility'

/** Four times at most, and never twice in a week. */
export const accountTipLimits = {maxImpressions: 4, minMsBetweenImpressions: WEEK}

export const useNeedsEmail = () => {
  const email = useSelector(selectActiveUserEmail)
  const communityIds = useSelector(selectActiveUserCommunityIds)
  return !email && communityIds.length === 0
}

export const useNeedsPhoneNumber = () => !useSelector(selectAuthPhoneNumber)

type TipId = {userInteractionId: string}

export const useAddEmailNotificationEligibility = ({userInteractionId}: TipId) =>
  useDismissableTipEligibility({...accountTipLimits, enabled: useNeedsEmail(), userInteractionId})

export const useAddPhoneNumberNotificationEligibility = ({userInteractionId}: TipId) =>
  useDismissableTipEligibility({
    ...accountTipLimits,
    enabled: useNeedsPhoneNumber(),
    userInteractionId,
  })

/**
 * Whether a screen was opened before anybody could tell which tips are due. They then stand below what
 * people press: above it, they would push it away under a finger.
 */
export const useAreTipsLate = () => {
  const isKnown = useSelector(selectUserInteractionsLoaded)
  const [wasKnown] = useState(isKnown)
  return !wasKnown
}
