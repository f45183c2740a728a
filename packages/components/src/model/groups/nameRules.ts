/** New groups and topics need at least three characters. */
export const isNameTooShort = (name: string) => name.trim().length < 3

/** Renaming a group requires at least four characters, including spaces. */
export const isGroupNameTooShort = (name: string) => name.length <= 3
