/** A new group and a topic have names of three letters at least. */
export const isNameTooShort = (name: string) => name.trim().length < 3

/** An existing group takes a fourth, and blanks count. */
export const isGroupNameTooShort = (name: string) => name.length <= 3
