/*
 * Combines the group's stored counts with the membership warning into one text and colour for a
 * tab.
 */
import {useSelector} from 'react-redux'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import type {GroupTab} from '@/model/navigation/tabs'
import {selectInAppBadges, type UiRootState} from '@/model/store/uiSelectors'
import {NewPalette} from '@/ui/look/palette'
import {badgeText} from './badgeText'
import {selectSettingsBottomTabBadge} from './selectSettingsBottomTabBadge'

/** The badge of a group's tab: the number of new items, or a warning. */
export const useTabBadge = (tab: GroupTab) => {
  const communityId = useSelector(selectActiveCommunityId)
  const [alert, alertColor] = useSelector(selectSettingsBottomTabBadge)
  // Selects a single number, so changes to other tabs' counts cause no render through this
  // selector.
  const count = useSelector((state: UiRootState) => {
    const counts = selectInAppBadges(state).communityBottomNavBadges?.[communityId]
    return tab === 'group' ? counts?.benefits : tab === 'feed' ? 0 : counts?.[tab]
  })
  // The warning outranks the count: with 3 new benefits and a past due payment, the tab shows `!`.
  if (tab === 'group' && alert) return {color: alertColor, text: alert}
  return {color: NewPalette.error.base, text: badgeText(count)}
}
