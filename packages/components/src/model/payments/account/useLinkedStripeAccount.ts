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

/** The account through which a group is paid: the active one unless another is named. */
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
    /** Until then nobody can tell whether the group has an account. */
    isKnown: accountId === '' || account !== null,
  }
}

/** Why the person can't pay the group at all, if so: the active group unless another is named. */
export const usePaymentsDisabledReason = (communityId?: string) => {
  const activeId = useSelector(selectActiveCommunityId)
  const account = useGroupAccount(communityId ?? activeId)
  return findPaymentsDisabledReason(account, useSelector(selectStripeUser))
}
