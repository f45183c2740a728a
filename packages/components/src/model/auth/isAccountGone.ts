import {getErrorCode} from '@/model/data/codeOf'
import {currentUser, reload} from '@/model/data/firebaseClients'

const goneCodes = ['auth/user-not-found', 'auth/user-token-expired']

/** Whether the account of whoever is signed in exists no longer. */
export const isAccountGone = async () => {
  const user = currentUser()
  if (!user) return true
  try {
    await reload(user)
    return false
  } catch (error) {
    return goneCodes.includes(getErrorCode(error))
  }
}
