import X from 'lucide-react-native/icons/x'
import {Keyboard, Pressable, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {usePress} from './usePress'

type CloseButtonProps = {
  /** "none": no background. */
  backgroundColor?: string
  color?: string
  disabled?: boolean
  /** Default: go back one screen. */
  onPress?: () => void
  size?: number
  style?: StyleProp<ViewStyle>
  testID?: string
}

export function CloseButton({
  backgroundColor = '#0001',
  color = NewPalette.fg,
  disabled = false,
  onPress,
  size = 24,
  style,
  testID,
}: CloseButtonProps) {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const press = usePress(() => {
    Keyboard.dismiss()
    if (onPress) onPress()
    else navigation?.goBack()
  })
  const diameter = size + 16

  return (
    <View style={[styles.wrapper, style]}>
      <Pressable
        accessibilityLabel={t('shared:close').toLowerCase()}
        aria-disabled={disabled}
        disabled={disabled}
        hitSlop={10}
        onPress={press}
        role="button"
        style={({pressed}) => [
          styles.button,
          {
            backgroundColor: backgroundColor === 'none' ? undefined : backgroundColor,
            borderRadius: diameter / 2,
            height: diameter,
            opacity: pressed ? 0.5 : 1,
            width: diameter,
          },
        ]}
        testID={testID}
      >
        <X color={color} size={size} />
      </Pressable>
    </View>
  )
}

const styles = StyleSheet.create({
  button: {alignItems: 'center', justifyContent: 'center'},
  wrapper: {marginRight: 8},
})
