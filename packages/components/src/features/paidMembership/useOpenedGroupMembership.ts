import {useSelector} from 'react-redux'
import {useOpenedGroupId} from '@/model/groups/useOpenedGroupId'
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
  const communityId = useOpenedGroupId()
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
