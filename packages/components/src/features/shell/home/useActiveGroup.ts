import {useDrawerStatus} from '@react-navigation/drawer'
import {useEffect, useEffectEvent, useRef} from 'react'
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

  const startOver = useEffectEvent((goneGroup: string) => {
    // Whoever is choosing a group goes on with that.
    const history = isDrawerOpen ? [{status: 'open', type: 'drawer'}] : undefined
    RootNavigation.reset({history, ...homeWithoutGroup(goneGroup)})
  })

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
      if (isGroupGone) startOver(lastShown)
    } else if (!communityId) navigation.goToMarketplaceBrowse()
  }, [communityId, communityIds, dispatch, hasSettings, lastCommunityId, navigation])
}
