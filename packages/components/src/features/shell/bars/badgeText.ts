/** Small badges have room for one digit. */
export const badgeText = (count = 0) => (count > 9 ? '9+' : count > 0 ? String(count) : '')

/** Adds the badge's text to the accessibility label of its button. */
export const withCount = (label: string, badge: number | string = '') =>
  badge ? `${label}, ${badge}` : label
