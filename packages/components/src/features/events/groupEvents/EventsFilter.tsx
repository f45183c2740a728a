import Search from 'lucide-react-native/icons/search'
import X from 'lucide-react-native/icons/x'
import {useRef} from 'react'
import type {TextInputInstance} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'

/** Searches the events by name. */
export function EventsFilter(props: {onChange: (text: string) => void; value: string}) {
  const {onChange, value} = props
  const {t} = useTranslation()
  const input = useRef<TextInputInstance>(null)
  const clear = () => {
    onChange('')
    // Pressing the button focuses the input again, so it is blurred afterwards.
    setTimeout(() => input.current?.blur(), 100)
  }
  return (
    <NewZorviTextInput
      accessibilityLabel={t('events:searchUpcoming')}
      autoCapitalize="none"
      LeftIcon={Search}
      onChangeText={onChange}
      placeholder={t('events:searchUpcoming')}
      ref={input}
      RightComponent={
        value !== '' && (
          <SimpleIconButton
            accessibilityLabel={t('shared:cancel')}
            color={NewPalette.fg}
            Icon={X}
            onPress={clear}
            size={16}
          />
        )
      }
      value={value}
    />
  )
}
