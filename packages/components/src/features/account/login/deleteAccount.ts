import {isAccountDeleted} from '@/model/auth/isAccountDeleted'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'

export const deleteAccount = async () => {
  try {
    await FirebaseFunctions().httpsCallable('user-deleteAccount')({})
  } catch (error) {
    // The response can be lost after the account has been deleted.
    if (!(await isAccountDeleted())) throw error
  }
}

const confirmations = ['delete', '削除']

/** Japanese keyboards type the English word in full-width letters, which NFKC converts. */
export const isDeletionConfirmed = (text: string) =>
  confirmations.includes(text.normalize('NFKC').trim().toLowerCase())
