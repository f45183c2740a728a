import {useEffect, useEffectEvent} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {digitsOf} from '@/model/auth/phoneVerification/number/phoneNumbers'
import {currentUser, type User} from '@/model/data/firebaseClients'

type AutoVerification = {
  /** The number has been sent, and nothing is on its way. */
  isWaiting: boolean
  onVerified: (user: User) => void
  /** The national digits. */
  phoneNumber: string
}

/** The service leaves the zero out that some countries write in front. */
const isNumberOf = (user: User, phoneNumber: string) =>
  digitsOf(user.phoneNumber ?? '').endsWith(phoneNumber.replace(/^0+/, ''))

/**
 * Android phones read the message themselves, or need none: their client signs the person in while the
 * form still waits for the code, which is spent then.
 */
export const useAutoVerification = ({isWaiting, onVerified, phoneNumber}: AutoVerification) => {
  const userId = useSelector(selectActiveUserId)
  const report = useEffectEvent(() => {
    const user = currentUser()
    if (user?.uid === userId && isNumberOf(user, phoneNumber)) onVerified(user)
  })
  useEffect(() => {
    if (isWaiting && userId) report()
  }, [isWaiting, userId])
}
