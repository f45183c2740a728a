import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {AttachUserInteractionsListener} from '@/model/analytics/counters'
import {selectActiveUserId, selectAuthPhoneNumber} from '@/model/auth/authSelectors'
import {
  selectActiveUserCommunityIds,
  selectActiveUserEmail,
} from '@/model/auth/settings/userSettingsSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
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
 * Loads the counters that the tips depend on when a screen with tips, or with the button that leads there, opens.
 * They otherwise load five seconds after the start, when a new tip would move the rows while the user is tapping.
 */
export const useAccountTipCounters = () => {
  const dispatch = useAppDispatch()
  const userId = useSelector(selectActiveUserId)
  useEffect(() => dispatch(AttachUserInteractionsListener(userId)), [dispatch, userId])
}
