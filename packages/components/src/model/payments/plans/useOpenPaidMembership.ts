import {useSelector} from 'react-redux'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {selectArePaidMembershipSettingsKnown} from './planSelectors'
import {usePaidMembershipSettings} from './usePaidMembershipSettings'

/** The way to the active group's paid membership: a group that has set up none is introduced to it first. */
export const useOpenPaidMembership = () => {
  const navigation = useZorviNavigation()
  const settings = usePaidMembershipSettings()
  const areSettingsKnown = useSelector(selectArePaidMembershipSettingsKnown)
  return () => {
    if (areSettingsKnown && !settings) navigation.goToGroupAdmin_MembershipTierEducationScreen()
    else navigation.goToGroupAdmin_PaidMembership()
  }
}
