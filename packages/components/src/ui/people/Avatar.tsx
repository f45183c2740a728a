import {StyleSheet, View} from 'react-native'
import personCircle from '../../../assets/person_circle.png'
import {NotificationDot} from '../badges/NotificationDot'
import {NewPalette} from '../look/palette'
import {ZorviImage} from '../media/ZorviImage'
import {SkeletonCircle} from '../skeletons/skeletons'
import {useUserPhotoUrl, useUserProfileListener} from './useUserProfile'

export type AvatarProps = {
  blur?: boolean
  /** Off for those whose profile another part of the screen keeps up to date. */
  fetchUserProfile?: boolean
  /** Wins over the person's own photo. */
  photoUrl?: string
  showNotificationIndicator?: boolean
  size?: number
  userId?: string
}

// Smaller copies look coarse on dense screens, and one copy serves every small avatar.
const SMALLEST_COPY = 150

export function Avatar({
  blur = false,
  fetchUserProfile = true,
  photoUrl,
  showNotificationIndicator = false,
  size = 30,
  userId = '',
}: AvatarProps) {
  useUserProfileListener(userId, fetchUserProfile)
  const userPhotoUrl = useUserPhotoUrl(userId, size)
  const shownUrl = photoUrl || userPhotoUrl
  if (shownUrl === null) return <SkeletonCircle size={size} />

  const round = {borderRadius: size / 2, height: size, width: size}
  const copySize = Math.max(size, SMALLEST_COPY)
  return (
    <View style={[styles.box, round]}>
      {showNotificationIndicator && <NotificationDot />}
      {shownUrl ? (
        <ZorviImage
          aspectRatio={1}
          blurRadius={blur ? 100 : undefined}
          resizeHeight={copySize}
          resizeQuality={85}
          resizeWidth={copySize}
          style={round}
          uri={shownUrl}
        />
      ) : (
        <ZorviImage
          key={userId}
          source={personCircle}
          style={[styles.nobody, round]}
          tintColor={NewPalette.grey[500]}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  box: {alignItems: 'center', justifyContent: 'center'},
  nobody: {backgroundColor: NewPalette.bg},
})
