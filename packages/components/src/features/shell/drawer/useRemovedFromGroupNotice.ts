import UserMinus from 'lucide-react-native/icons/user-minus'
import {useEffect, useEffectEvent, useRef} from 'react'
import {useSelector, useStore} from 'react-redux'
import {
  selectActiveUserCommunityIds,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectAllCommunityProfiles,
} from '@/model/groups/communitiesSelectors'
import {groupsLeftOnThisDevice} from '@/model/groups/leaving/FirebaseLeaveCommunity'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

/**
 * Tells users that they were removed from the open group, because its screens disappear. The drawer
 * calls it, because Home may be remounted for the next group before it could show the notice.
 */
export const useRemovedFromGroupNotice = (isAtHome: boolean) => {
  const communityId = useSelector(selectActiveCommunityId)
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const hasSettings = useSelector(selectUserSettingsFetched)
  const openGroup = useRef('')
  const showSnackbar = useShowSnackbar()
  const store = useStore<CommunitiesRootState>()
  const {t} = useTranslation()

  const showNotice = useEffectEvent((lostGroupId: string) => {
    if (groupsLeftOnThisDevice.delete(lostGroupId)) return
    const name = selectAllCommunityProfiles(store.getState())[lostGroupId]?.communityName
    if (!name) return
    const text = t('groupSettings:noLongerMember', {name})
    showSnackbar({Icon: UserMinus, position: 'top', text, variant: 'dark'})
  })

  useEffect(() => {
    const last = openGroup.current
    openGroup.current = isAtHome && communityIds.includes(communityId) ? communityId : ''
    if (hasSettings && last && !communityIds.includes(last)) showNotice(last)
  }, [communityId, communityIds, hasSettings, isAtHome])
}
