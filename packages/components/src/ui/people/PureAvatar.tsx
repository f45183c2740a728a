import {StyleSheet, View} from 'react-native'
import personCircle from '@/assets/person_circle.png'
import {NotificationDot} from '@/ui/badges/NotificationDot'
import {NewPalette} from '@/ui/look/palette'
import {ZorviImage} from '@/ui/media/ZorviImage'

export type PureAvatarProps = {
  blur?: boolean
  /** Default: a placeholder. */
  photoUrl?: string
  showNotificationIndicator?: boolean
  size?: number
}

// Smaller copies look blurry on high-density screens. With a common minimum, small avatars share one cached
// image.
const SMALLEST_COPY = 150

export function PureAvatar({
  blur = false,
  photoUrl,
  showNotificationIndicator = false,
  size = 30,
}: PureAvatarProps) {
  const round = {borderRadius: size / 2, height: size, width: size}
  const copySize = Math.max(size, SMALLEST_COPY)
  return (
    <View style={[styles.box, round]}>
      {showNotificationIndicator && <NotificationDot />}
      {photoUrl ? (
        <ZorviImage
          aspectRatio={1}
          blurRadius={blur ? 100 : undefined}
          resizeHeight={copySize}
          resizeQuality={85}
          resizeWidth={copySize}
          style={round}
          uri={photoUrl}
        />
      ) : (
        <ZorviImage source={personCircle} style={[styles.nobody, round]} />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  box: {alignItems: 'center', justifyContent: 'center'},
  nobody: {backgroundColor: NewPalette.bg},
})
