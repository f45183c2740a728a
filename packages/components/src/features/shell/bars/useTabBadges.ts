import {useSelector} from 'react-redux'
import {NewPalette} from '../../../ui/look/palette'
import {selectActiveCommunityId} from '../../../model/groups/communitiesSelectors'
import type {GroupTab} from '../../../model/navigation/tabs'
import {selectInAppBadges} from '../../../model/store/uiSelectors'
import {badgeText} from './badgeText'
import {selectSettingsBottomTabBadge} from './selectSettingsBottomTabBadge'

/** Tells of each tab of the open group how many things are new behind it, or that it needs care. */
export const useTabBadges = () => {
  const communityId = useSelector(selectActiveCommunityId)
  const counts = useSelector(selectInAppBadges).communityBottomNavBadges?.[communityId] ?? {}
  const [alert, alertColor] = useSelector(selectSettingsBottomTabBadge)
  return (tab: GroupTab) => {
    if (tab === 'group' && alert) return {color: alertColor, text: alert}
    const count = tab === 'group' ? counts.benefits : tab === 'feed' ? 0 : counts[tab]
    return {color: NewPalette.error.base, text: badgeText(count)}
  }
}
