import {useSelector} from 'react-redux'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'
import {askUntilAnswered} from '@/model/data/calls/lostAnswers'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useLinkedStripeAccount} from '@/model/payments/account/useLinkedStripeAccount'
import {StripeFirebase} from '@/model/payments/StripeFirebase'
import {useCommunityPaymentSettingsMachine} from './useCommunityPaymentSettingsMachine'

/** What the views of a group's payout account show and do: the active group's unless one is named. */
export const usePayoutAccount = (givenId?: string) => {
  const activeId = useSelector(selectActiveCommunityId)
  const communityId = givenId ?? activeId
  const {account, accountStatus, isKnown} = useLinkedStripeAccount(communityId)
  const [{context}, sync] = useCommunityPaymentSettingsMachine({account, communityId, isKnown})
  return {
    isKnown,
    view: {
      fetchDashboardLink: async () => {
        const fetchLink = FirebaseFunctions().httpsCallable<string>('stripe-accountDashboardLink')
        const {data} = await askUntilAnswered(() => fetchLink({accountId: account?.id ?? ''}))
        if (!data) throw new Error('The account has no dashboard')
        return data
      },
      oauthUrl: context.oauthUrl,
      saveOAuthSecret: () => StripeFirebase.SaveOAuthSecret(communityId),
      stripeAccount: account ?? undefined,
      stripeAccountStatus: accountStatus,
      sync,
    },
  }
}
