import {ZorviTheme} from '@/ui/look/theme'

/** Colour of a checkbox or radio button. */
export const controlColor = (isChosen: boolean, isDisabled: boolean) => {
  const {onSurfaceDisabled, onSurfaceVariant, primary} = ZorviTheme.colors
  if (isDisabled) return onSurfaceDisabled
  return isChosen ? primary : onSurfaceVariant
}
