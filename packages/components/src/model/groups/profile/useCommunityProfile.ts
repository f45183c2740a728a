import {useQueryClient} from '@tanstack/react-query'
import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {type CommunitiesRootState, selectAllCommunityProfiles} from '../communitiesSelectors'
import {CommunityProfilesFirebase} from './CommunityProfilesFirebase'

/** A group's profile with live updates; null until loaded. */
export const useCommunityProfile = (communityId: string) => {
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  useEffect(() => {
    dispatch(CommunityProfilesFirebase.AttachCommunityProfileListener(communityId, queryClient))
  }, [communityId, dispatch, queryClient])
  return useSelector(
    (state: CommunitiesRootState) => selectAllCommunityProfiles(state)[communityId] ?? null,
  )
}
