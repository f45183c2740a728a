import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {type ComponentRef, type Ref, useId} from 'react'
import {StyleSheet, Text, TextInput, type TextInputProps, View} from 'react-native'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {browserInput} from './browserInput'
import {invalidFieldProps} from './invalidFieldProps'
import {preserveCaret} from './preserveCaret'
import {normalizeLinkPath} from './normalizeLinkPath'
import {useFieldFocus} from './useFieldFocus'
import {useNewZorviTextInputStyles} from './useNewZorviTextInputStyles'
import {useComposedText} from './useComposedText'
import {ZorviInputHelper} from './ZorviInputHelper'

type ZorviPathInputProps = Omit<TextInputProps, 'onChange'> & {
  error?: string
  helperText?: string
  /** Receives the text without characters that are invalid in a link. */
  onChange: (path: string) => void
  /** The fixed start of the link. */
  prefix?: string
  ref?: Ref<ComponentRef<typeof TextInput>>
}

export function ZorviPathInput({
  error = '',
  helperText = '',
  onBlur,
  onChange,
  onFocus,
  prefix,
  ref,
  style,
  value,
  ...inputProps
}: ZorviPathInputProps) {
  const errorId = useId()
  const hasError = error !== ''
  const {handleOnBlur, handleOnFocus, isFocused} = useFieldFocus({onBlur, onFocus})
  const composition = useComposedText({
    onChange: ({target}) => preserveCaret(target, normalizeLinkPath),
    value,
  })
  const inputStyles = useNewZorviTextInputStyles({error, isFocused, style, value})
  return (
    <View>
      <View style={[inputStyles.finalContainerStyle, styles.frame]}>
        <View style={[styles.prefix, hasError && styles.errorPrefix, isFocused && styles.inPlace]}>
          <Text style={styles.prefixText}>{prefix}</Text>
        </View>
        <TextInput
          accessibilityLabel={prefix}
          autoCapitalize="none"
          autoComplete="off"
          autoCorrect={false}
          maxLength={50}
          onBlur={handleOnBlur}
          onChangeText={text => onChange(normalizeLinkPath(text))}
          onFocus={handleOnFocus}
          // Explains to users why, for example, Japanese letters disappear.
          placeholder="a-z 0-9 -"
          placeholderTextColor={NewPalette.grey[500]}
          returnKeyType="done"
          {...invalidFieldProps(error, errorId)}
          {...inputProps}
          ref={ref}
          {...composition}
          style={[inputStyles.finalTextStyle, styles.input]}
        />
        {hasError ? <CircleAlert color={NewPalette.error.base} size={16} /> : <Spacer />}
      </View>
      <ZorviInputHelper error={error} helperText={helperText} id={errorId} />
    </View>
  )
}

const styles = StyleSheet.create({
  errorPrefix: {borderRightColor: NewPalette.error.base, borderRightWidth: 1},
  frame: {
    ...ViewStyles.Row,
    height: 48,
    paddingBottom: 0,
    paddingLeft: 0,
    paddingRight: 8,
    paddingTop: 0,
  },
  // Makes up for the wider border, so the text doesn't move.
  inPlace: {marginLeft: -1},
  input: {flex: 1, height: '100%', minWidth: 0, paddingHorizontal: 8, ...browserInput},
  prefix: {
    backgroundColor: NewPalette.grey[100],
    height: '100%',
    justifyContent: 'center',
    paddingHorizontal: 8,
  },
  prefixText: {...TextStyles.body1, color: NewPalette.grey[950]},
})
