import {Platform} from 'react-native'
import {FadingPressable, type FadingPressableProps} from '../buttons/FadingPressable'

type ChoicePressableProps = Omit<FadingPressableProps, 'onPress'> & {
  isChosen: boolean
  onPress?: () => void
  role: 'checkbox' | 'radio'
}

/** What can be ticked or chosen. In a browser, it also answers the space bar as people expect. */
export function ChoicePressable({isChosen, onPress, ...pressableProps}: ChoicePressableProps) {
  // Not among a phone's properties.
  const pressOnSpace: object = {
    onKeyDown: (event: {key: string; preventDefault: () => void}) => {
      if (event.key !== ' ') return
      event.preventDefault()
      onPress?.()
    },
  }
  return (
    <FadingPressable
      {...pressableProps}
      {...(Platform.OS === 'web' && !pressableProps.disabled ? pressOnSpace : null)}
      aria-checked={isChosen}
      onPress={onPress}
    />
  )
}
