import {useState} from 'react'
import {Platform, type TextInputProps} from 'react-native'

type Change = NonNullable<TextInputProps['onChange']>

/**
 * Japanese keyboards spell a word in the field before they write it. A field whose owner makes
 * something else of what is typed, as plain digits of wide ones, shows that once it is written:
 * changed while it is spelled, a browser would have it there twice.
 */
export const useSpelledText = ({onChange, value}: Pick<TextInputProps, 'onChange' | 'value'>) => {
  const [spelled, setSpelled] = useState<string>()
  const handleChange: Change = event => {
    const {isComposing = false, text}: {isComposing?: boolean; text: string} = event.nativeEvent
    const field: unknown = event.target
    if (Platform.OS === 'web' && isComposing && field instanceof HTMLElement) {
      if (spelled === undefined) {
        field.addEventListener('compositionend', () => setSpelled(undefined), {once: true})
      }
      setSpelled(text)
    }
    onChange?.(event)
  }
  return {onChange: handleChange, value: spelled ?? value}
}
