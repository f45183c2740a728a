import {ZorviTheme} from '@/ui/look/theme'

/** Of a box or a circle that tells whether something is chosen. */
export const controlColor = (isChosen: boolean, isDisabled: boolean) => {
  const {onSurfaceDisabled, onSurfaceVariant, primary} = ZorviTheme.colors
  if (isDisabled) return onSurfaceDisabled
  return isChosen ? primary : onSurfaceVariant
}
