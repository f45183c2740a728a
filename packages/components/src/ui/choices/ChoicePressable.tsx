import {FadingPressable, type FadingPressableProps} from '@/ui/buttons/FadingPressable'
import {pressOnSpace} from '@/ui/buttons/pressOnSpace'

type ChoicePressableProps = Omit<FadingPressableProps, 'onPress'> & {
  isChosen: boolean
  onPress?: () => void
  role: 'checkbox' | 'radio' | 'switch' | 'tab'
}

/** Base of checkboxes, radio buttons, switches and tabs. */
export function ChoicePressable({
  isChosen,
  onPress,
  role,
  ...pressableProps
}: ChoicePressableProps) {
  return (
    <FadingPressable
      {...pressableProps}
      {...pressOnSpace(pressableProps.disabled ? undefined : onPress)}
      {...(role === 'tab' ? {'aria-selected': isChosen} : {'aria-checked': isChosen})}
      onPress={onPress}
      role={role}
    />
  )
}
