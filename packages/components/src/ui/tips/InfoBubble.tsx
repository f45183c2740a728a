import FontAwesome from '@expo/vector-icons/FontAwesome'
import {Keyboard, type StyleProp, type ViewStyle} from 'react-native'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'

type InfoBubbleProps = {
  bodyText?: string
  containerStyle?: StyleProp<ViewStyle>
  learnMoreUrl?: string
  size: number
  titleText?: string
}

/** A question mark icon that opens an explanation. */
export function InfoBubble({
  bodyText,
  containerStyle,
  learnMoreUrl,
  size,
  titleText,
}: InfoBubbleProps) {
  const [isVisible, show, hide] = useZorviDialogState()
  const open = () => {
    Keyboard.dismiss()
    show()
  }
  return (
    <>
      <FadingPressable
        accessibilityLabel={titleText}
        hitSlop={10}
        onPress={open}
        role="button"
        style={[{bottom: 1}, containerStyle ?? {marginLeft: size / 3}]}
      >
        <FontAwesome color={NewPalette.grey[200]} name="question-circle" size={size} />
      </FadingPressable>
      <ZorviDialog
        actions={[{label: t('shared:understood')}]}
        body={bodyText}
        learnMoreUrl={learnMoreUrl}
        onDismiss={hide}
        title={titleText}
        visible={isVisible}
      />
    </>
  )
}
