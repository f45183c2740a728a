import {useIsFocused} from '@react-navigation/native'
import {useEffect, useEffectEvent} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/**
 * For a group's settings, which are for the active one. "Discover" stays open when a notification opens another
 * group, so this reopens the settings' group when the user returns to them.
 */
export function ReopenGroupOnReturn() {
  const dispatch = useAppDispatch()
  const isFocused = useIsFocused()
  const communityId = useInitialGroupId()
  const activeId = useSelector(selectActiveCommunityId)
  const reopenGroup = useEffectEvent(() => {
    if (communityId && communityId !== activeId) dispatch(ActiveCommunityChanged(communityId))
  })
  useEffect(() => {
    if (isFocused) reopenGroup()
  }, [isFocused])
  return null
}
