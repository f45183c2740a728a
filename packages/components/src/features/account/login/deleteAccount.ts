import {isAccountDeleted} from '@/model/auth/isAccountDeleted'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'

export const deleteAccount = async () => {
  try {
    await FirebaseFunctions().httpsCallable('user-deleteAccount')({})
  } catch (error) {
    // The answer may get lost after the account is gone.
    if (!(await isAccountDeleted())) throw error
  }
}

const confirmations = ['delete', '削除']

/** Typed on a Japanese keyboard the English word comes in wide letters. */
export const isDeletionConfirmed = (text: string) =>
  confirmations.includes(text.normalize('NFKC').trim().toLowerCase())
