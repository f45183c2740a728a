/** Small badges have room for one digit. */
export const badgeText = (count = 0) => (count > 9 ? '9+' : count > 0 ? String(count) : '')
