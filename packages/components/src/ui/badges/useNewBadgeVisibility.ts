import {useSelector} from 'react-redux'
import {
  selectUserInteractions,
  selectUserInteractionsLoaded,
} from '@/model/analytics/userEventsSelectors'
import {selectActiveUserCreationTimestamp} from '@/model/auth/settings/userSettingsSelectors'
import type {RootState} from '@/model/store/RootState'
import {isFeatureNew} from './newBadgeRules'

export type NewBadgeVisibilityOptions = {
  /** How many days after the feature's launch the badge may show. */
  durationDays?: number
  /** After this many uses of the feature, the badge is hidden. */
  maxInteractions?: number
  userInteractionId?: string
}

export const useNewBadgeVisibility = ({
  durationDays = 30,
  maxInteractions,
  userInteractionId = '',
}: NewBadgeVisibilityOptions): boolean =>
  useSelector((state: RootState) => {
    if (!selectUserInteractionsLoaded(state)) return false
    const counter = selectUserInteractions(state)[userInteractionId]
    return isFeatureNew({
      accountCreatedAt: selectActiveUserCreationTimestamp(state),
      durationDays,
      maxInteractions,
      now: Date.now(),
      useCount: counter && (counter.count ?? 0),
      userInteractionId,
    })
  })
