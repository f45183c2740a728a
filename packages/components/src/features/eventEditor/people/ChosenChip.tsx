import X from 'lucide-react-native/icons/x'
import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type ChosenChipProps = {
  /** The role in the event, such as "Host". */
  caption?: string
  name: string
  /** Omit it if the user can't remove the item. */
  onRemove?: () => void
  picture: ReactNode
  testID?: string
}

/** A selected host or group. */
export function ChosenChip({caption, name, onRemove, picture, testID}: ChosenChipProps) {
  const {t} = useTranslation()
  return (
    <View style={styles.chip} testID={testID}>
      {picture}
      <View style={styles.texts}>
        {caption && (
          <ZorviTypography color={NewPalette.grey[500]} variant="caption-medium">
            {caption}
          </ZorviTypography>
        )}
        <ZorviTypography numberOfLines={2} variant="body2-medium">
          {name}
        </ZorviTypography>
      </View>
      {onRemove && (
        <FadingPressable
          accessibilityLabel={`${t('shared:delete')}: ${name}`}
          hitSlop={12}
          onPress={onRemove}
          role="button"
        >
          <X color={NewPalette.fg} size={18} />
        </FadingPressable>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  chip: {
    alignItems: 'center',
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    flexDirection: 'row',
    gap: 8,
    maxWidth: '100%',
    padding: 8,
  },
  texts: {flexShrink: 1},
})
