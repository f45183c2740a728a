import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {selectActiveCommunityId} from './communitiesSelectors'
import {ActiveCommunityChanged} from './groupsActions'

/** Makes a screen's group the active one. Returns true until that is done. */
export const useMaybeUpdateActiveCommunity = (communityId: string) => {
  const dispatch = useAppDispatch()
  const isOther = useSelector(selectActiveCommunityId) !== communityId
  useEffect(() => {
    if (isOther) dispatch(ActiveCommunityChanged(communityId))
  }, [communityId, dispatch, isOther])
  return isOther
}
