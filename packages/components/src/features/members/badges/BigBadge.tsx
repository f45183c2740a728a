import Heart from 'lucide-react-native/icons/heart'
import Key from 'lucide-react-native/icons/key'
import {type StyleProp, StyleSheet, Text, View, type ViewStyle} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {type CommunityBadgeRecord, CommunityBadgeType} from './communityBadges'

type BigBadgeProps = {
  badge: CommunityBadgeRecord
  context: string
  onPress?: () => void
  size?: number
  style?: StyleProp<ViewStyle>
  testID?: string
}

/** A badge as a colored tile. */
export function BigBadge({badge, context, onPress, size = 56, style, testID}: BigBadgeProps) {
  const logger = useLoggingService()
  const tile = [
    styles.tile,
    {backgroundColor: badge.color || NewPalette.fg, height: size, width: size},
    style,
  ]
  const picture = <BadgePicture badge={badge} size={size} />
  if (!onPress) {
    return (
      <View style={[tile, styles.notPressable]} testID={testID}>
        {picture}
      </View>
    )
  }
  const press = () => {
    const {id: badgeId, name, type} = badge
    logger.logEvent(AnalyticsEvent.Badge_Press, {badgeId, context, name, type})
    onPress()
  }
  return (
    <FadingPressable
      accessibilityLabel={badge.name}
      onPress={press}
      role="button"
      style={tile}
      testID={testID}
    >
      {picture}
    </FadingPressable>
  )
}

function BadgePicture({badge, size}: {badge: CommunityBadgeRecord; size: number}) {
  if (badge.emoji) return <Text style={styles.emoji}>{badge.emoji}</Text>
  if (badge.iconUrl) {
    return (
      <ZorviImage
        resizeHeight={2 * size}
        resizeWidth={2 * size}
        style={styles.picture}
        uri={badge.iconUrl}
      />
    )
  }
  const isAdmin = badge.type === CommunityBadgeType.Admin
  if (!isAdmin && badge.type !== CommunityBadgeType.GroupRep) return null
  const Icon = isAdmin ? Key : Heart
  return <Icon color={NewPalette.bg} size={size / 2} />
}

const styles = StyleSheet.create({
  emoji: {fontSize: 30},
  picture: {height: '100%', width: '100%'},
  notPressable: {pointerEvents: 'none'},
  tile: {
    alignItems: 'center',
    borderRadius: StyleConstants.ROUNDNESS,
    justifyContent: 'center',
    overflow: 'hidden',
  },
})
