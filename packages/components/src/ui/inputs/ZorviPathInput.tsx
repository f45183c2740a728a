import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {type ComponentRef, type Ref, useId} from 'react'
import {StyleSheet, Text, TextInput, type TextInputProps, View} from 'react-native'
import {Spacer} from '../layout/Spacer'
import {NewPalette} from '../look/palette'
import {StyleConstants} from '../look/styleConstants'
import {TextStyles} from '../look/textStyles'
import {ViewStyles} from '../look/viewStyles'
import {invalidField} from './invalidField'
import {keepCaret} from './keepCaret'
import {normalizeLinkPath} from './normalizeLinkPath'
import {ZorviInputHelper} from './ZorviInputHelper'

type ZorviPathInputProps = Omit<TextInputProps, 'onChange'> & {
  error?: string
  helperText?: string
  /** Receives only what a link may hold; what the caller feeds back is what the field shows. */
  onChange: (path: string) => void
  /** The fixed beginning of the link. */
  prefix?: string
  ref?: Ref<ComponentRef<typeof TextInput>>
}

export function ZorviPathInput({
  error = '',
  helperText = '',
  onChange,
  prefix,
  ref,
  style,
  ...inputProps
}: ZorviPathInputProps) {
  const errorId = useId()
  const hasError = error !== ''
  return (
    <View>
      <View style={[styles.frame, hasError && styles.errorFrame]}>
        <View style={[styles.prefix, hasError && styles.errorPrefix]}>
          <Text style={styles.prefixText}>{prefix}</Text>
        </View>
        <TextInput
          accessibilityLabel={prefix}
          autoCapitalize="none"
          autoComplete="off"
          autoCorrect={false}
          maxLength={50}
          onChange={({target}) => keepCaret(target, normalizeLinkPath)}
          onChangeText={text => onChange(normalizeLinkPath(text))}
          returnKeyType="done"
          {...invalidField(error, errorId)}
          {...inputProps}
          ref={ref}
          style={[styles.input, style]}
        />
        {hasError ? <CircleAlert color={NewPalette.error.base} size={16} /> : <Spacer />}
      </View>
      <ZorviInputHelper error={error} helperText={helperText} id={errorId} />
    </View>
  )
}

const styles = StyleSheet.create({
  errorFrame: {borderColor: NewPalette.error.base},
  errorPrefix: {borderRightColor: NewPalette.error.base, borderRightWidth: 1},
  frame: {
    ...ViewStyles.Row,
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    height: 48,
    paddingRight: 8,
  },
  input: {...TextStyles.body2, flex: 1, height: '100%', paddingHorizontal: 8},
  prefix: {
    backgroundColor: NewPalette.grey[100],
    borderBottomLeftRadius: StyleConstants.ROUNDNESS - 1,
    borderTopLeftRadius: StyleConstants.ROUNDNESS - 1,
    height: '100%',
    justifyContent: 'center',
    paddingHorizontal: 8,
  },
  prefixText: {...TextStyles.body1, color: NewPalette.grey[950]},
})
