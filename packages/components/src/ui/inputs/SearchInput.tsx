import Search from 'lucide-react-native/icons/search'
import X from 'lucide-react-native/icons/x'
import {useContext, useEffect, useRef} from 'react'
import type {TextInputInstance} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {ModalContext} from '@/ui/overlays/layers/modalContext'
import {NewZorviTextInput, type NewZorviTextInputProps} from './NewZorviTextInput'

type SearchInputProps = Pick<
  NewZorviTextInputProps,
  'autoCapitalize' | 'containerStyle' | 'placeholder' | 'returnKeyType' | 'testID'
> & {
  onChangeText: (text: string) => void
  /** Focuses the field once the surrounding modal has opened. */
  opensKeyboard?: boolean
  value: string
}

/** A search field with a clear button. */
export function SearchInput({
  autoCapitalize = 'none',
  onChangeText,
  opensKeyboard = false,
  value,
  ...inputProps
}: SearchInputProps) {
  const {t} = useTranslation()
  const field = useRef<TextInputInstance>(null)
  const canFocus = useContext(ModalContext)?.hasOpened !== false
  useEffect(() => {
    if (opensKeyboard && canFocus) field.current?.focus()
  }, [canFocus, opensKeyboard])
  return (
    <NewZorviTextInput
      {...inputProps}
      LeftIcon={Search}
      RightComponent={
        value !== '' && (
          <SimpleIconButton
            Icon={X}
            accessibilityLabel={t('shared:delete')}
            onPress={() => onChangeText('')}
            size={16}
          />
        )
      }
      autoCapitalize={autoCapitalize}
      autoComplete="off"
      onChangeText={onChangeText}
      ref={field}
      submitBehavior="submit"
      value={value}
    />
  )
}
