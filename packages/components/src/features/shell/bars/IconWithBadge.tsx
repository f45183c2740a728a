/*
 * Draws a tab's picture, either the given icon or the active group's squircle, and lays the badge
 * from `useTabBadge` over it. Callers name the tab and pass no count, so the badge follows the
 * store by itself.
 */
import type {ComponentType} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useSelector} from 'react-redux'
import {selectActiveCommunityProfile} from '@/model/groups/communitiesSelectors'
import type {GroupTab} from '@/model/navigation/tabs'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {Squircle} from '@/ui/cards/Squircle'
import {NewPalette} from '@/ui/look/palette'
import {useTabBadge} from './useTabBadge'

type IconWithBadgeProps = {
  badgeType: GroupTab
  color: string
  containerStyle?: StyleProp<ViewStyle>
  /** If absent, the group's picture is shown. */
  icon?: ComponentType<{color?: string; size?: number}>
}

/** A tab's icon with its badge. */
export function IconWithBadge({badgeType, color, containerStyle, icon: Icon}: IconWithBadgeProps) {
  const group = useSelector(selectActiveCommunityProfile)
  // Zero new items give an empty text, which leaves the picture without a badge.
  const badge = useTabBadge(badgeType)
  return (
    <View style={containerStyle}>
      {Icon ? (
        <Icon color={color} size={24} />
      ) : (
        <Squircle imageUri={group.iconUrl} label={group.communityName} size={24} />
      )}
      {badge.text !== '' && (
        <GreenBadge
          backgroundColor={badge.color}
          containerStyle={styles.badge}
          size="tiny"
          value={badge.text}
        />
      )}
    </View>
  )
}

/**
 * The badge starts 14 units in and covers the last 10 of the 24 wide icon. A longer text such as
 * `9+` grows to the right.
 */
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
