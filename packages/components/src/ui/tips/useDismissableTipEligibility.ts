import {useSelector} from 'react-redux'
import {
  selectUserInteractions,
  selectUserInteractionsLoaded,
} from '@/model/analytics/userEventsSelectors'
import type {RootState} from '@/model/store/RootState'
import {isTipDue, type TipLimits} from './isTipDue'

const unused = {}

/** Whether the active user may see a tip with these limits now. */
export const useDismissableTipEligibility = ({
  userInteractionId = '',
  ...limits
}: TipLimits & {userInteractionId?: string}) =>
  useSelector((state: RootState) => {
    const isKnown = userInteractionId !== '' && selectUserInteractionsLoaded(state)
    const counter = isKnown
      ? (selectUserInteractions(state)[userInteractionId] ?? unused)
      : undefined
    return isTipDue(limits, counter, Date.now())
  })
