import {createContext, type ReactNode, use} from 'react'
import {useController} from 'react-hook-form'
import {StyleSheet, type TextInputInstance, type TextInputProps, View} from 'react-native'
import {normalizePhoneNumber} from '@/model/auth/phoneVerification/number/normalizePhoneNumber'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {ZorviMaskInput} from '@/ui/inputs/ZorviMaskInput'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {findNextField, isFieldFull} from './fieldOrder'
import type {PrivateInfoFormState} from './PrivateInfoFormProvider'
import type {PrivateInfoField} from './PrivateInfoSchema'

type FieldName = PrivateInfoField | `customResponses.${string}`

/** Shared by the form's fields, so that one can move the focus to the next. */
export const FormContext = createContext<{
  form: PrivateInfoFormState
  focusInput: (name: string) => void
  registerInput: (name: string, input: TextInputInstance | null) => void
} | null>(null)

export const useFormContext = () => {
  const context = use(FormContext)
  if (!context) throw new Error('Private info fields must be rendered inside PrivateInfoForm')
  return context
}

/** Connects one field to the form. Typing re-renders only that field. */
const useField = (name: FieldName) => {
  const {focusInput, form, registerInput} = useFormContext()
  const {field, fieldState} = useController({control: form.control, name})

  const focusNext = ({onlyEmpty = false} = {}) => {
    const next = findNextField(name, form.getValues())
    if (!next) {
      if (!onlyEmpty) form.submit()
    } else if (!onlyEmpty || !form.getValues(next)) focusInput(next)
  }

  return {
    change: (text: string) => {
      field.onChange(text)
      if (!name.startsWith('customResponses') && isFieldFull(name as PrivateInfoField, text)) {
        focusNext({onlyEmpty: true})
      }
    },
    error: fieldState.error?.message,
    inputProps: {
      onBlur: field.onBlur,
      onSubmitEditing: () => focusNext(),
      submitBehavior: 'submit' as const,
      value: typeof field.value === 'string' ? field.value : '',
    },
    ref: (input: TextInputInstance | null) => {
      field.ref(input)
      registerInput(name, input)
    },
  }
}

type FieldProps = {
  label?: string
  name: FieldName
  testID: string
} & Pick<
  TextInputProps,
  | 'accessibilityLabel'
  | 'autoCapitalize'
  | 'autoComplete'
  | 'editable'
  | 'keyboardType'
  | 'maxLength'
  | 'placeholder'
  | 'returnKeyType'
  | 'textContentType'
>

export function TextField({name, ...props}: FieldProps) {
  const {change, error, inputProps, ref} = useField(name)
  return (
    // Keeps the error message next to its field inside containers with a gap.
    <View>
      <NewZorviTextInput
        returnKeyType="next"
        {...props}
        {...inputProps}
        error={error}
        onChangeText={change}
        ref={ref}
      />
    </View>
  )
}

/** Accepts up to `digits` digits. Full-width digits from Japanese keyboards are converted. */
export function DigitField({
  digits,
  isPhoneNumber = false,
  label,
  name,
  ...props
}: FieldProps & {digits: number; isPhoneNumber?: boolean}) {
  const {change, error, inputProps, ref} = useField(name)
  return (
    <ZorviMaskInput
      accessibilityLabel={label}
      helperText={label}
      keyboardType="numeric"
      returnKeyType="next"
      {...props}
      {...inputProps}
      error={error}
      mask={(text = '') => [
        // The account's phone number is stored in international format.
        ...(isPhoneNumber && /^\D*\+/.test(text) ? ['+'] : []),
        ...Array.from({length: digits}, () => /\d/),
      ]}
      onChangeText={change}
      // Only pasted numbers have separators. A number that the user is typing may be incomplete.
      readText={text => (isPhoneNumber && /[^+\d]/.test(text) ? normalizePhoneNumber(text) : text)}
      ref={ref}
    />
  )
}

export function Label({children}: {children: ReactNode}) {
  return (
    <ZorviTypography style={styles.label} variant="body1-medium">
      {children}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({
  // The same distance as between a text input and its own label.
  label: {marginBottom: 8},
})
