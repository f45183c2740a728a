import {type ComponentRef, type Ref, useId} from 'react'
import {
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  View,
  type ViewStyle,
} from 'react-native'
import {formatWithMask, type Mask, useMaskedInputProps} from 'react-native-mask-input'
import {NewPalette} from '@/ui/look/palette'
import {browserInput} from './browserInput'
import {invalidFieldProps} from './invalidFieldProps'
import {preserveCaret} from './preserveCaret'
import {useScrollToError} from './ScrollToErrorContext'
import {useFieldFocus} from './useFieldFocus'
import {useNewZorviTextInputStyles} from './useNewZorviTextInputStyles'
import {useComposedText} from './useComposedText'
import {ZorviInputHelper} from './ZorviInputHelper'

type ZorviMaskInputProps = Omit<TextInputProps, 'onChangeText' | 'ref' | 'style'> & {
  containerStyle?: StyleProp<ViewStyle>
  error?: boolean | string
  helperText?: string
  /** One entry per character: a pattern to match, or a fixed character that is inserted automatically. */
  mask?: Mask
  /** Receives the formatted text, the text without fixed characters, and the text as entered. */
  onChangeText?: (formatted: string, bare: string, entered: string) => void
  /** Converts the entered text before the mask is applied. */
  readText?: (text: string) => string
  ref?: Ref<ComponentRef<typeof TextInput>>
  style?: StyleProp<ViewStyle>
}

/** An input that inserts the fixed characters of a number format. */
export function ZorviMaskInput({
  containerStyle,
  editable = true,
  error,
  helperText,
  mask,
  onBlur,
  onChange,
  onChangeText,
  onFocus,
  readText = text => text,
  style,
  value = '',
  ...inputProps
}: ZorviMaskInputProps) {
  const errorId = useId()
  const maskedProps = useMaskedInputProps({mask, value})
  const composition = useComposedText({
    onChange: event => {
      preserveCaret(
        event.target,
        text => formatWithMask({mask, text: text.normalize('NFKC')}).masked,
      )
      onChange?.(event)
    },
    value: maskedProps.value,
  })
  const {handleOnBlur, handleOnFocus, isFocused} = useFieldFocus({onBlur, onFocus})
  const scrollTarget = useScrollToError(Boolean(error), isFocused)
  const {finalContainerStyle, finalInputStyle, finalTextStyle, finalWrapperStyles} =
    useNewZorviTextInputStyles({containerStyle: style, editable, error, isFocused, value})

  return (
    <View ref={scrollTarget} style={containerStyle}>
      <ZorviInputHelper helperText={helperText} />
      <TextInput
        placeholderTextColor={NewPalette.grey[500]}
        {...maskedProps}
        {...invalidFieldProps(error, errorId)}
        {...inputProps}
        {...composition}
        onChangeText={text => {
          // Japanese keyboards produce full-width digits.
          const entered = text.normalize('NFKC')
          const {masked, unmasked} = formatWithMask({mask, text: readText(entered)})
          onChangeText?.(masked, unmasked, entered)
        }}
        editable={editable}
        onBlur={handleOnBlur}
        onFocus={handleOnFocus}
        style={StyleSheet.flatten([
          finalInputStyle,
          finalWrapperStyles,
          finalContainerStyle,
          finalTextStyle,
          browserInput,
        ])}
      />
      <ZorviInputHelper error={error} id={errorId} />
    </View>
  )
}
