import {Platform} from 'react-native'
import {currentUser} from '@/model/data/firebaseClients'
import {recordSignOut} from '@/model/notifications/push/signOutState'
import {deviceStorage} from '@/model/store/storage/deviceStorage.native'

/**
 * When the app is deleted, iOS keeps Firebase Auth's user in the keychain, and the next person who installs the
 * app would be signed in as them. Without stored data, the app is new: `AuthGate` then signs that user out. Call
 * it before anything is stored.
 */
export const endFormerSession = () => {
  if (Platform.OS !== 'ios' || deviceStorage().length > 0) return
  const user = currentUser()
  if (user) recordSignOut(user.uid)
}
