import {Keyboard} from 'react-native'
import {FadingPressable, type FadingPressableProps} from '@/ui/buttons/FadingPressable'

type SelectButtonProps = Omit<FadingPressableProps, 'onPress'> & {
  isOpen: boolean
  /** Parts of the accessible name: the title and the current value. */
  name?: readonly (string | undefined)[]
  onOpen: () => void
}

/** The button of a closed select: shows the current value and opens the list of options. */
export function SelectButton({
  disabled,
  isOpen,
  name = [],
  onOpen,
  ...pressableProps
}: SelectButtonProps) {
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
