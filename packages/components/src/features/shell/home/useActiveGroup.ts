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
import {navigateWithoutAsking} from '@/model/navigation/navigateWith'
import {RootNavigation} from '@/model/navigation/RootNavigation'
import type {ScreenState} from '@/model/navigation/routeState'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {buildHomeWithoutGroup} from './reopenPersonalScreen'

/** Ensures that a group of the user is active. */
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

  const resetHome = useEffectEvent(() => {
    // Keeps the drawer open if the user is choosing a group.
    const history = isDrawerOpen ? [{status: 'open', type: 'drawer'}] : undefined
    const home = nextHome.current
    // The group's forms can't be saved any more.
    if (home) navigateWithoutAsking(() => RootNavigation.reset({history, ...home}))
  })

  // Computed early, because the tabs unmount with the group and lose their navigation state soon
  // after.
  useLayoutEffect(() => {
    if (!communityId && shownGroup.current)
      nextHome.current = buildHomeWithoutGroup(shownGroup.current)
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
      // The tabs may still show a chat or a member of the previous group.
      if (isGroupGone) resetHome()
    } else if (!communityId) navigation.goToMarketplaceBrowse()
  }, [communityId, communityIds, dispatch, hasSettings, lastCommunityId, navigation])
}
