import {IsValidName} from '@/model/members/personName'
import type {TextKey} from '@/translations/textKeys'

type NameError = {textKey: TextKey; type: 'invalid-name' | 'missing-name'}

export const checkFullName = (fullName: string): NameError | null => {
  if (!fullName) return {textKey: 'login:nameMissing', type: 'missing-name'}
  return IsValidName(fullName) ? null : {textKey: 'login:nameFolderErrorBody', type: 'invalid-name'}
}
