import {useSelector} from 'react-redux'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import type {GroupTab} from '@/model/navigation/tabs'
import {selectInAppBadges, type UiRootState} from '@/model/store/uiSelectors'
import {NewPalette} from '@/ui/look/palette'
import {badgeText} from './badgeText'
import {selectSettingsBottomTabBadge} from './selectSettingsBottomTabBadge'

/** How many things are new behind a tab of the open group, or that it needs care. */
export const useTabBadge = (tab: GroupTab) => {
  const communityId = useSelector(selectActiveCommunityId)
  const [alert, alertColor] = useSelector(selectSettingsBottomTabBadge)
  const count = useSelector((state: UiRootState) => {
    const counts = selectInAppBadges(state).communityBottomNavBadges?.[communityId]
    return tab === 'group' ? counts?.benefits : tab === 'feed' ? 0 : counts?.[tab]
  })
  if (tab === 'group' && alert) return {color: alertColor, text: alert}
  return {color: NewPalette.error.base, text: badgeText(count)}
}
