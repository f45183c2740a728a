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

/** Each tip is shown four times at most, and at most once a week. */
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
 * Whether the screen opened before the app knew which tips to show. Such tips are rendered below the
 * settings: above them, they would move the rows while the user is tapping.
 */
export const useAreTipsLate = () => {
  const isLoaded = useSelector(selectUserInteractionsLoaded)
  const [wasLoaded] = useState(isLoaded)
  return !wasLoaded
}
