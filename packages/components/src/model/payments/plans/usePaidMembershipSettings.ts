import {use, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {PaymentsFirebase} from '../PaymentsFirebase'
import {selectActiveGroupPaidMembershipSettings} from './planSelectors'

/** How the active group's paid membership is set up; null until known, and for groups without one. */
export const usePaidMembershipSettings = () => {
  const {communityId} = use(CommunityContext)
  const dispatch = useAppDispatch()
  useEffect(
    () => dispatch(PaymentsFirebase.PaidMembershipSettingsListener(communityId)),
    [communityId, dispatch],
  )
  return useSelector(selectActiveGroupPaidMembershipSettings)
}
