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
 * Tells whoever was removed from the group that is open: their screen is gone in the middle of what
 * they did there. Home can't tell it, as it may begin anew with the next group before it has.
 */
export const useToldWhenRemoved = (isAtHome: boolean) => {
  const communityId = useSelector(selectActiveCommunityId)
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const hasSettings = useSelector(selectUserSettingsFetched)
  const openGroup = useRef('')
  const showSnackbar = useShowSnackbar()
  const store = useStore<CommunitiesRootState>()
  const {t} = useTranslation()

  const tell = useEffectEvent((goneGroup: string) => {
    if (groupsLeftOnThisDevice.delete(goneGroup)) return
    const name = selectAllCommunityProfiles(store.getState())[goneGroup]?.communityName
    if (!name) return
    const text = t('groupSettings:noLongerMember', {name})
    showSnackbar({Icon: UserMinus, position: 'top', text, variant: 'dark'})
  })

  useEffect(() => {
    const last = openGroup.current
    openGroup.current = isAtHome && communityIds.includes(communityId) ? communityId : ''
    if (hasSettings && last && !communityIds.includes(last)) tell(last)
  }, [communityId, communityIds, hasSettings, isAtHome])
}
