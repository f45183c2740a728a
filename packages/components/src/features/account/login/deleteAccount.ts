import {codeOf} from '../../../model/data/codeOf'
import {currentUser, reload} from '../../../model/data/firebaseClients'
import {FirebaseFunctions} from '../../../model/data/FirebaseFunctions'

const goneCodes = ['auth/user-not-found', 'auth/user-token-expired']

/** An answer may get lost after the account is gone. */
const isAccountGone = async () => {
  const user = currentUser()
  if (!user) return true
  try {
    await reload(user)
    return false
  } catch (error) {
    return goneCodes.includes(codeOf(error))
  }
}

export const deleteAccount = async () => {
  try {
    await FirebaseFunctions().httpsCallable('user-deleteAccount')({})
  } catch (error) {
    if (!(await isAccountGone())) throw error
  }
}

const confirmations = ['delete', '削除']

/** Typed on a Japanese keyboard the English word comes in wide letters. */
export const isDeletionConfirmed = (text: string) =>
  confirmations.includes(text.normalize('NFKC').trim().toLowerCase())
