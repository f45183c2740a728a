import {useSelector} from 'react-redux'
import {selectAuthPhoneNumber} from '../../model/auth/authSelectors'
import {
  selectActiveUserCommunityIds,
  selectActiveUserEmail,
} from '../../model/auth/userSettingsSelectors'
import {WEEK} from '../../model/data/durations'
import {useDismissableTipEligibility} from '../../ui/tips/useDismissableTipEligibility'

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
