import {useSelector} from 'react-redux'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import {selectArePaidMembershipSettingsKnown} from '@/model/payments/plans/planSelectors'
import {usePaidMembershipSettings} from '@/model/payments/plans/usePaidMembershipSettings'
import {
  selectStripePaidMembershipSettings,
  type StripeRootState,
} from '@/model/payments/stripeSelectors'
import type {RootState} from '@/model/store/RootState'

/** The paid membership of the group in which a form was opened, also while a link opens another one. */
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
