import {Keyboard} from 'react-native'
import {FadingPressable, type FadingPressableProps} from '@/ui/buttons/FadingPressable'

type ChoiceOpenerProps = Omit<FadingPressableProps, 'onPress'> & {
  isOpen: boolean
  /** What is chosen here and what is chosen now, for those who hear it. */
  name?: readonly (string | undefined)[]
  onOpen: () => void
}

/** The closed form of a choice: shows what is chosen, and opens the sheet with the others. */
export function SelectButton({
  disabled,
  isOpen,
  name = [],
  onOpen,
  ...pressableProps
}: ChoiceOpenerProps) {
  const open = () => {
    Keyboard.dismiss()
    onOpen()
  }
  return (
    <FadingPressable
      accessibilityLabel={name.filter(Boolean).join(', ') || undefined}
      {...pressableProps}
      aria-disabled={disabled ?? false}
      aria-expanded={isOpen}
      disabled={disabled}
      onPress={open}
      role="button"
    />
  )
}
