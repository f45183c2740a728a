import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {selectActiveCommunityId} from './communitiesSelectors'
import {ActiveCommunityChanged} from './groupsActions'

/** Opens a group for a screen that is about it; true until the whole app is there. */
export const useMaybeUpdateActiveCommunity = (communityId: string) => {
  const dispatch = useAppDispatch()
  const isOther = useSelector(selectActiveCommunityId) !== communityId
  useEffect(() => {
    if (isOther) dispatch(ActiveCommunityChanged(communityId))
  }, [communityId, dispatch, isOther])
  return isOther
}
