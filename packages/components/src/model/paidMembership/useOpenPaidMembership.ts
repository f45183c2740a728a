import {useSelector} from 'react-redux'
import {useZorviNavigation} from '../navigation/useZorviNavigation'
import {selectArePaidMembershipSettingsKnown} from '../payments/plans/planSelectors'
import {usePaidMembershipSettings} from '../payments/plans/usePaidMembershipSettings'
import {useAppDispatch} from '../store/useAppDispatch'

/** The way to the active group's paid membership: a group that has set up none is introduced to it first. */
export const useOpenPaidMembership = () => {
  const dispatch = useAppDispatch()
  const navigation = useZorviNavigation()
  const settings = usePaidMembershipSettings()
  const areSettingsKnown = useSelector(selectArePaidMembershipSettingsKnown)
  return () =>
    dispatch(
      areSettingsKnown && !settings
        ? navigation.goToGroupAdmin_MembershipTierEducationScreen()
        : navigation.goToGroupAdmin_PaidMembership(),
    )
}
