import Plus from 'lucide-react-native/icons/plus'
import {Pressable, StyleSheet} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {Spinner} from '@/ui/buttons/Spinner'
import {usePress} from '@/ui/buttons/usePress'
import {usePressGuard} from '@/ui/buttons/usePressGuard'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type UploadMediaPlaceholderProps = {
  color?: string
  height: number
  isBusy?: boolean
  onPress?: () => void
  width: number
}

/** The tile for adding photos to an album. */
export function UploadMediaPlaceholder({
  color = NewPalette.grey[500],
  height,
  isBusy = false,
  onPress,
  width,
}: UploadMediaPlaceholderProps) {
  const {t} = useTranslation()
  // Ignores a double press, which would open the picker twice.
  const press = usePress(onPress, usePressGuard())
  return (
    <Pressable
      onPress={isBusy ? undefined : press}
      role="button"
      style={[styles.tile, {borderColor: color, height, width}]}
    >
      {isBusy ? <Spinner color={color} /> : <Plus color={color} size={16} />}
      <ZorviTypography align="center" color={color} variant="caption-regular">
        {t('groupSettings:addMedia')}
      </ZorviTypography>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  tile: {
    alignItems: 'center',
    borderRadius: StyleConstants.ROUNDNESS,
    borderStyle: 'dashed',
    borderWidth: 1,
    gap: 4,
    justifyContent: 'center',
  },
})
