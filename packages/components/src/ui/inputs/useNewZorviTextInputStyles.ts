import {Platform, type StyleProp, type TextStyle, type ViewStyle} from 'react-native'
import {isJapanese} from '@/translations/isJapanese'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'

type TextInputStyleOptions = {
  LeftIcon?: ButtonIcon
  containerStyle?: StyleProp<ViewStyle>
  editable?: boolean
  error?: unknown
  isFocused?: boolean
  multiline?: boolean
  presentationOnly?: boolean
  style?: StyleProp<TextStyle>
  value?: string
}

export const lineHeight = 19

/**
 * Android applies the line height to entered text, but not to placeholders. They are as high as the system's
 * font, which is higher for Japanese, and would be cut off.
 */
const fieldLineHeight = () => (Platform.OS === 'android' && isJapanese() ? 24 : lineHeight)

type BorderState = {error: unknown; isActive: boolean; isEditable: boolean; value?: string}

const borderColor = ({error, isActive, isEditable, value}: BorderState) => {
  if (!isEditable) return NewPalette.grey[100]
  if (error) return NewPalette.error.base
  return isActive || value ? NewPalette.grey[950] : NewPalette.grey[200]
}

// The native inputs add different padding around the text.
const verticalPadding = (multiline: boolean, presentationOnly: boolean): ViewStyle => {
  if (Platform.OS === 'android' && !presentationOnly) return {paddingBottom: 12, paddingTop: 12}
  if (Platform.OS === 'ios' && multiline) return {paddingBottom: 16, paddingTop: 12}
  return {paddingBottom: 16, paddingTop: 16}
}

/** Styles of a text field, also for other controls that should look like one. */
export const useNewZorviTextInputStyles = ({
  LeftIcon,
  containerStyle,
  editable = true,
  error,
  isFocused = false,
  multiline = false,
  presentationOnly = false,
  style,
  value,
}: TextInputStyleOptions) => {
  const isActive = editable && isFocused
  // Uncontrolled inputs have no `value`, so the text colour can't depend on it.
  const isPlaceholder = !value && (presentationOnly || value !== undefined)
  const textColor = isPlaceholder ? NewPalette.grey[500] : NewPalette.grey[950]

  const frame: ViewStyle = {
    ...verticalPadding(multiline, presentationOnly),
    backgroundColor: editable ? NewPalette.bg : NewPalette.grey[100],
    borderColor: borderColor({error, isActive, isEditable: editable, value}),
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: isActive ? 2 : 1,
    overflow: 'hidden',
    paddingLeft: StyleConstants.SPACING,
    paddingRight: StyleConstants.SPACING,
  }
  const input: TextStyle = {
    alignSelf: 'stretch',
    flexGrow: 1,
    includeFontPadding: false,
    margin: 0,
    padding: 0,
    textAlignVertical: multiline ? 'top' : undefined,
    ...(LeftIcon && {paddingLeft: 8}),
  }
  const text: StyleProp<TextStyle> = [
    TextStyles.body1,
    {
      color: textColor,
      fontWeight: '400',
      lineHeight: presentationOnly ? lineHeight : fieldLineHeight(),
    },
    style,
  ]
  // Makes up for the wider border, so the text doesn't move.
  const wrapper: ViewStyle = {margin: isActive ? -1 : 0}

  return {
    finalContainerStyle: [frame, containerStyle],
    finalInputStyle: input,
    finalTextStyle: text,
    finalWrapperStyles: wrapper,
    textColor,
  }
}
