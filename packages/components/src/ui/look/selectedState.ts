/** How a button tells that it is the chosen one: phones say "selected", browsers "pressed". */
export const selectedState = (isSelected: boolean) => ({
  accessibilityState: {selected: isSelected},
  'aria-pressed': isSelected,
})
