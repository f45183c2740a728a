import {useDrawerStatus} from '@react-navigation/drawer'
import {useEffect, useEffectEvent, useLayoutEffect, useRef} from 'react'
import {useSelector} from 'react-redux'
import {
  selectActiveUserCommunityIds,
  selectLastActiveCommunityId,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {RootNavigation} from '@/model/navigation/RootNavigation'
import type {ScreenState} from '@/model/navigation/routeState'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {homeWithoutGroup} from './reopenPersonalScreen'

/** Sees to it that a group is open, and one that the person belongs to. */
export const useActiveGroup = () => {
  const dispatch = useAppDispatch()
  const navigation = useZorviNavigation()
  const communityId = useSelector(selectActiveCommunityId)
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const hasSettings = useSelector(selectUserSettingsFetched)
  const isDrawerOpen = useDrawerStatus() === 'open'
  const lastCommunityId = useSelector(selectLastActiveCommunityId)
  const shownGroup = useRef('')

  const nextHome = useRef<ScreenState>(undefined)

  const startOver = useEffectEvent(() => {
    // Whoever is choosing a group goes on with that.
    const history = isDrawerOpen ? [{status: 'open', type: 'drawer'}] : undefined
    if (nextHome.current) RootNavigation.reset({history, ...nextHome.current})
  })

  // The tabs go with the group, and soon after them the memory of what was open there.
  useLayoutEffect(() => {
    if (!communityId && shownGroup.current) nextHome.current = homeWithoutGroup(shownGroup.current)
  }, [communityId])

  useEffect(() => {
    const isMember = communityIds.includes(communityId)
    const lastShown = shownGroup.current
    const isGroupGone = lastShown !== '' && !communityIds.includes(lastShown)
    shownGroup.current = isMember ? communityId : ''
    if (!hasSettings) return
    if (communityId && !isMember) navigation.goToDeepLink(ZorviLinks.GroupPage(communityId))
    else if (lastCommunityId && !communityId) {
      dispatch(ActiveCommunityChanged(lastCommunityId))
      // Some tab may still show a chat or a member of the group that is gone.
      if (isGroupGone) startOver()
    } else if (!communityId) navigation.goToMarketplaceBrowse()
  }, [communityId, communityIds, dispatch, hasSettings, lastCommunityId, navigation])
}
