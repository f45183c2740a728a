/** A group and a topic have names of three letters at least. */
export const isNameTooShort = (name: string) => name.trim().length < 3
