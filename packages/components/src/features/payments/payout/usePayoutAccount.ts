import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useLinkedStripeAccount} from '@/model/payments/account/useLinkedStripeAccount'
import {StripeFirebase} from '@/model/payments/StripeFirebase'
import {selectStripePayoutPlaces} from '@/model/payments/stripeSelectors'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useCommunityPaymentSettingsMachine} from './useCommunityPaymentSettingsMachine'

/** Data and actions for the views of a group's payout account. By default the active group's. */
export const usePayoutAccount = (givenId?: string) => {
  const activeId = useSelector(selectActiveCommunityId)
  const communityId = givenId ?? activeId
  const {account, accountStatus, isKnown} = useLinkedStripeAccount(communityId)
  const accountId = account?.id ?? ''
  const isLeader = useHasRolePermission({communityId, permission: 'admin'})
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (isLeader) dispatch(StripeFirebase.PayoutPlacesListener(accountId))
  }, [accountId, dispatch, isLeader])
  const places = useSelector(selectStripePayoutPlaces)[accountId]
  const [{context}, sync] = useCommunityPaymentSettingsMachine({
    account,
    communityId,
    isKnown,
    isLeader,
  })
  return {
    isKnown: isKnown && (!accountId || !isLeader || places !== undefined),
    view: {
      fetchDashboardLink: async () => {
        const fetchLink = FirebaseFunctions().httpsCallable<string>('stripe-accountDashboardLink')
        const {data} = await fetchLink({accountId})
        if (!data) throw new Error('The account has no dashboard')
        return data
      },
      oauthUrl: context.oauthUrl,
      saveOAuthSecret: () => StripeFirebase.SaveOAuthSecret(communityId),
      stripeAccount: account
        ? {...account, externalAccounts: {...account.externalAccounts, ...(isLeader && places)}}
        : undefined,
      stripeAccountStatus: accountStatus,
      sync,
    },
  }
}
