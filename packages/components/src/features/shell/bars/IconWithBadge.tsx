import type {ComponentType} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useSelector} from 'react-redux'
import {GreenBadge} from '../../../ui/badges/GreenBadge'
import {Squircle} from '../../../ui/cards/Squircle'
import {NewPalette} from '../../../ui/look/palette'
import {
  selectActiveCommunityId,
  selectActiveCommunityProfile,
} from '../../groups/communitiesSelectors'
import {selectInAppBadges} from '../../store/uiSelectors'
import {badgeText} from './badgeText'
import {selectSettingsBottomTabBadge} from './selectSettingsBottomTabBadge'
import type {GroupTab} from '../../navigation/tabs'

type IconWithBadgeProps = {
  badgeType: GroupTab
  color: string
  containerStyle?: StyleProp<ViewStyle>
  /** Without one the group's own picture is shown. */
  icon?: ComponentType<{color?: string; size?: number}>
}

/** A tab's icon, with the number of things that are new behind it. */
export function IconWithBadge({badgeType, color, containerStyle, icon: Icon}: IconWithBadgeProps) {
  const communityId = useSelector(selectActiveCommunityId)
  const counts = useSelector(selectInAppBadges).communityBottomNavBadges?.[communityId] ?? {}
  const group = useSelector(selectActiveCommunityProfile)
  const [groupAlert, alertColor] = useSelector(selectSettingsBottomTabBadge)
  const alert = badgeType === 'group' ? groupAlert : ''

  const countOf = () => {
    if (badgeType === 'feed') return 0
    if (badgeType === 'group') return alert ? 0 : counts.benefits
    return counts[badgeType]
  }
  const count = badgeText(countOf())

  return (
    <View style={containerStyle}>
      {Icon ? (
        <Icon color={color} size={24} />
      ) : (
        <Squircle imageUri={group.iconUrl} label={group.communityName} size={24} />
      )}
      {(count || alert) !== '' && (
        <GreenBadge
          backgroundColor={count ? NewPalette.error.base : alertColor}
          containerStyle={styles.badge}
          size="tiny"
          value={count || alert}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  badge: {
    borderColor: NewPalette.bg,
    borderWidth: 2,
    boxSizing: 'content-box',
    left: 14,
    position: 'absolute',
    top: -8,
  },
})
