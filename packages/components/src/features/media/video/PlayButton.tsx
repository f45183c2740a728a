import {StyleSheet, View} from 'react-native'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Spinner} from '@/ui/buttons/Spinner'
import {MaterialIcon} from '@/ui/icons/MaterialIcon'
import {NewPalette} from '@/ui/look/palette'

type PlayButtonProps = {loading?: boolean; onPress?: () => void; size: number}

/** The play icon of a video. Without `onPress`, touches reach the view below. */
export function PlayButton({loading = false, onPress, size}: PlayButtonProps) {
  const icon = (
    <MaterialIcon
      color={NewPalette.white}
      name="play-circle-outline"
      size={size}
      style={styles.icon}
    />
  )
  return (
    <View style={styles.layer}>
      {loading ? (
        <Spinner color={NewPalette.white} size="large" />
      ) : onPress ? (
        <FadingPressable
          accessibilityLabel={t('shared:play')}
          hitSlop={30}
          onPress={onPress}
          role="button"
        >
          {icon}
        </FadingPressable>
      ) : (
        icon
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  layer: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  icon: {textShadowColor: NewPalette.black, textShadowRadius: 8},
})
