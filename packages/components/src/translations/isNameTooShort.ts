import {isWrittenWithoutBlanks} from './textHelpers.ts'

/** 山歩 and 雑談 are names; in other scripts one takes three letters. */
export const isNameTooShort = (name: string) =>
  name.trim().length < (isWrittenWithoutBlanks(name.trim()) ? 2 : 3)
