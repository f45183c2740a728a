import {useDrawerStatus} from '@react-navigation/drawer'
import UserMinus from 'lucide-react-native/icons/user-minus'
import {useEffect, useEffectEvent, useRef} from 'react'
import {useSelector, useStore} from 'react-redux'
import {
  selectActiveUserCommunityIds,
  selectLastActiveCommunityId,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectAllCommunityProfiles,
} from '@/model/groups/communitiesSelectors'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {groupsLeftHere} from '@/model/groups/leaving/FirebaseLeaveCommunity'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {RootNavigation} from '@/model/navigation/RootNavigation'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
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
  const showSnackbar = useShowSnackbar()
  const store = useStore<CommunitiesRootState>()
  const {t} = useTranslation()

  const startOver = useEffectEvent((goneGroup: string) => {
    // Whoever is choosing a group goes on with that.
    const history = isDrawerOpen ? [{status: 'open', type: 'drawer'}] : undefined
    RootNavigation.reset({history, ...homeWithoutGroup(goneGroup)})
  })

  /** Their screen is gone in the middle of what they did there. */
  const tellRemoved = useEffectEvent((goneGroup: string) => {
    if (groupsLeftHere.delete(goneGroup)) return
    const name = selectAllCommunityProfiles(store.getState())[goneGroup]?.communityName
    if (!name) return
    const text = t('groupSettings:noLongerMember', {name})
    showSnackbar({Icon: UserMinus, position: 'top', text, variant: 'dark'})
  })

  useEffect(() => {
    const isMember = communityIds.includes(communityId)
    const lastShown = shownGroup.current
    const isGroupGone = lastShown !== '' && !communityIds.includes(lastShown)
    shownGroup.current = isMember ? communityId : ''
    if (!hasSettings) return
    if (isGroupGone) tellRemoved(lastShown)
    if (communityId && !isMember) navigation.goToDeepLink(ZorviLinks.GroupPage(communityId))
    else if (lastCommunityId && !communityId) {
      dispatch(ActiveCommunityChanged(lastCommunityId))
      // Some tab may still show a chat or a member of the group that is gone.
      if (isGroupGone) startOver(lastShown)
    } else if (!communityId) navigation.goToMarketplaceBrowse()
  }, [communityId, communityIds, dispatch, hasSettings, lastCommunityId, navigation])
}
