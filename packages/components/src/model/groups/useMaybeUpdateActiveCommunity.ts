import {useIsFocused} from '@react-navigation/native'
import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {selectActiveCommunityId} from './communitiesSelectors'
import {ActiveCommunityChanged} from './groupsActions'

/**
 * Makes a screen's group the active one. Returns true until that is done. A screen below another one waits until
 * the user returns to it, because a link may have opened another group above it.
 */
export const useMaybeUpdateActiveCommunity = (communityId: string) => {
  const dispatch = useAppDispatch()
  const isFocused = useIsFocused()
  const isOther = useSelector(selectActiveCommunityId) !== communityId
  useEffect(() => {
    if (isFocused && isOther) dispatch(ActiveCommunityChanged(communityId))
  }, [communityId, dispatch, isFocused, isOther])
  return isOther
}
