import {useSelector} from 'react-redux'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import {selectArePaidMembershipSettingsKnown} from '@/model/payments/plans/planSelectors'
import {usePaidMembershipSettings} from '@/model/payments/plans/usePaidMembershipSettings'
import {
  selectStripePaidMembershipSettings,
  type StripeRootState,
} from '@/model/payments/stripeSelectors'
import type {RootState} from '@/model/store/RootState'

/** Paid membership of the group in which the form was opened, even if a link has opened another group. */
export const useOpenedGroupMembership = () => {
  usePaidMembershipSettings()
  const communityId = useInitialGroupId()
  return {
    areSettingsKnown: useSelector((state: RootState) =>
      selectArePaidMembershipSettingsKnown(state, communityId),
    ),
    communityId,
    settings: useSelector(
      (state: StripeRootState) => selectStripePaidMembershipSettings(state)[communityId] ?? null,
    ),
  }
}
