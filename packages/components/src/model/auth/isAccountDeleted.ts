import {getErrorCode} from '@/model/data/getErrorCode'
import {currentUser, reload} from '@/model/data/firebaseClients'

const deletedCodes = ['auth/user-not-found', 'auth/user-token-expired']

/** Whether the signed-in user's account has been deleted. */
export const isAccountDeleted = async () => {
  const user = currentUser()
  if (!user) return true
  try {
    await reload(user)
    return false
  } catch (error) {
    return deletedCodes.includes(getErrorCode(error))
  }
}
