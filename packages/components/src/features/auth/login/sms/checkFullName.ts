import {IsValidName} from '@/model/members/personName'
import type {TextKey} from '@/translations/textKeys'

type NameFault = {textKey: TextKey; type: 'invalid-name' | 'missing-name'}

export const checkFullName = (fullName: string): NameFault | null => {
  if (!fullName) return {textKey: 'login:nameMissing', type: 'missing-name'}
  return IsValidName(fullName) ? null : {textKey: 'login:nameFolderErrorBody', type: 'invalid-name'}
}
