import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {MaterialIcon, type MaterialIconName} from '@/ui/icons/MaterialIcon'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type ZorviChipProps = {
  avatarSize?: number
  /** Replaces the picture. */
  icon?: MaterialIconName
  iconSize?: number
  iconUrl?: string
  onPress?: () => void
  onRemove?: () => void
  style?: StyleProp<ViewStyle>
  testID?: string
  text: string
}

/** A grey pill with a short text. */
export function ZorviChip({
  avatarSize = 24,
  icon,
  iconSize = 24,
  iconUrl,
  onPress,
  onRemove,
  style,
  testID,
  text,
}: ZorviChipProps) {
  const {t} = useTranslation()
  const chipStyle = [styles.chip, {minHeight: avatarSize + 8}, style]
  const content = (
    <>
      {icon ? (
        <MaterialIcon color={NewPalette.grey[990]} name={icon} size={iconSize} />
      ) : (
        iconUrl && (
          <ZorviImage
            aspectRatio={1}
            style={{borderRadius: avatarSize / 2, height: avatarSize, width: avatarSize}}
            uri={iconUrl}
          />
        )
      )}
      <ZorviTypography allowFontScaling={false} variant="body2-regular">
        {text}
      </ZorviTypography>
      {onRemove && (
        <FadingPressable
          accessibilityLabel={`${t('shared:delete')} ${text}`}
          hitSlop={8}
          onPress={onRemove}
          role="button"
        >
          <MaterialIcon color={NewPalette.grey[500]} name="close-circle" size={18} />
        </FadingPressable>
      )}
      {onPress && <ChevronRight color={NewPalette.grey[990]} size={12} />}
    </>
  )
  return onPress ? (
    <FadingPressable hitSlop={8} onPress={onPress} role="button" style={chipStyle} testID={testID}>
      {content}
    </FadingPressable>
  ) : (
    <View style={chipStyle} testID={testID}>
      {content}
    </View>
  )
}

const styles = StyleSheet.create({
  chip: {
    ...ViewStyles.Row,
    alignSelf: 'flex-start',
    backgroundColor: NewPalette.grey[100],
    borderColor: NewPalette.grey[100],
    borderRadius: 100,
    borderWidth: 4,
    gap: 4,
    paddingHorizontal: 4,
  },
})
