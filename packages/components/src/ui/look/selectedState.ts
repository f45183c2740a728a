/** Accessibility state of a chosen button: "selected" on iOS and Android, "pressed" in browsers. */
export const selectedState = (isSelected: boolean) => ({
  accessibilityState: {selected: isSelected},
  'aria-pressed': isSelected,
})
