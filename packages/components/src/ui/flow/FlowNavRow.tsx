import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {CloseButton} from '@/ui/buttons/CloseButton'
import {BackButton} from '@/ui/layout/header/BackButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export type FlowNavRowProps = {
  backButton?: boolean
  closeButton?: boolean
  entityImageUrl?: string
  entityName?: string
  /** Disables both buttons during an operation that can't be canceled. */
  locked?: boolean
  title?: string
}

const IMAGE_SIZE = 40

/** Top bar that all step flows share. */
export function FlowNavRow({
  backButton = true,
  closeButton = true,
  entityImageUrl,
  entityName,
  locked = false,
  onBack,
  onClose,
  title,
}: FlowNavRowProps & {onBack: () => void; onClose: () => void}) {
  const {top} = useSafeAreaInsets()
  return (
    <View style={[styles.bar, {paddingTop: top + StyleConstants.SPACING / 2}]}>
      {backButton && (
        <BackButton disabled={locked} onPress={onBack} size={24} style={locked && styles.locked} />
      )}
      {entityImageUrl ? (
        <ZorviImage
          resizeHeight={IMAGE_SIZE * 2}
          resizeWidth={IMAGE_SIZE * 2}
          style={styles.image}
          uri={entityImageUrl}
        />
      ) : null}
      <View style={styles.texts}>
        {title ? (
          <ZorviTypography maxFontSizeMultiplier={1.4} variant="body2-medium">
            {title}
          </ZorviTypography>
        ) : null}
        {entityName ? (
          <ZorviTypography maxFontSizeMultiplier={1.4} numberOfLines={1} variant="title2-bold">
            {entityName}
          </ZorviTypography>
        ) : null}
      </View>
      {closeButton && (
        <CloseButton
          backgroundColor="none"
          disabled={locked}
          onPress={onClose}
          size={24}
          style={[styles.close, locked && styles.locked]}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {
    ...ViewStyles.Row,
    borderBottomColor: NewPalette.grey[200],
    borderBottomWidth: 1,
    gap: StyleConstants.SPACING / 2,
    paddingBottom: StyleConstants.SPACING / 2,
    paddingHorizontal: StyleConstants.SPACING,
  },
  // Makes up for the padding of the button.
  close: {marginRight: -StyleConstants.SPACING / 2},
  image: {borderRadius: StyleConstants.ROUNDNESS, height: IMAGE_SIZE, width: IMAGE_SIZE},
  locked: {opacity: 0.3},
  texts: {flex: 1, justifyContent: 'center', minHeight: IMAGE_SIZE + 4},
})
