import {useSelector} from 'react-redux'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {selectArePaidMembershipSettingsKnown} from './planSelectors'
import {usePaidMembershipSettings} from './usePaidMembershipSettings'

/** Opens the paid membership settings of the active group, or an introduction if it has none. */
export const useOpenPaidMembership = () => {
  const navigation = useZorviNavigation()
  const settings = usePaidMembershipSettings()
  const areSettingsKnown = useSelector(selectArePaidMembershipSettingsKnown)
  return () => {
    if (areSettingsKnown && !settings) navigation.goToGroupAdmin_MembershipTierEducationScreen()
    else navigation.goToGroupAdmin_PaidMembership()
  }
}
