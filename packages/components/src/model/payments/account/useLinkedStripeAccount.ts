import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {StripeFirebase} from '../StripeFirebase'
import {
  selectGroupStripeAccount,
  selectStripeCommunityToAccountMap,
  selectStripeUser,
  type StripeRootState,
} from '../stripeSelectors'
import {
  findPaymentsDisabledReason,
  ResolveDefaultExternalAccount,
  ResolveStripeAccountStatus,
} from './accountRules'

const useGroupAccount = (communityId: string) => {
  const dispatch = useAppDispatch()
  useEffect(
    () => dispatch(StripeFirebase.CommunityMetadataListener(communityId)),
    [communityId, dispatch],
  )
  return useSelector((state: StripeRootState) => selectGroupStripeAccount(state, communityId))
}

/** The payout account of a group, by default the active one. */
export const useLinkedStripeAccount = (communityId?: string) => {
  const activeId = useSelector(selectActiveCommunityId)
  const groupId = communityId ?? activeId
  const account = useGroupAccount(groupId)
  const accountId = useSelector(
    (state: StripeRootState) => selectStripeCommunityToAccountMap(state)[groupId],
  )
  return {
    account,
    accountStatus: ResolveStripeAccountStatus(account),
    externalAccount: ResolveDefaultExternalAccount(account),
    /** False until it is known whether the group has an account. */
    isKnown: accountId === '' || account !== null,
  }
}

/** The reason why the user can't pay a group, by default the active one; null if they can. */
export const usePaymentsDisabledReason = (communityId?: string) => {
  const activeId = useSelector(selectActiveCommunityId)
  const account = useGroupAccount(communityId ?? activeId)
  return findPaymentsDisabledReason(account, useSelector(selectStripeUser))
}
