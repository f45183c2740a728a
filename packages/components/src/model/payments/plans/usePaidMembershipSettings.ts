import {use, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {PaymentsFirebase} from '../PaymentsFirebase'
import {selectActiveGroupPaidMembershipSettings} from './planSelectors'

/**
 * The paid membership settings of the active group; null until loaded, and for groups without any.
 */
export const usePaidMembershipSettings = () => {
  const {communityId} = use(CommunityContext)
  const dispatch = useAppDispatch()
  useEffect(
    () => dispatch(PaymentsFirebase.PaidMembershipSettingsListener(communityId)),
    [communityId, dispatch],
  )
  return useSelector(selectActiveGroupPaidMembershipSettings)
}
