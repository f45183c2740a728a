import {useEffect, useEffectEvent} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {digitsOf} from '@/model/auth/phoneVerification/number/phoneNumbers'
import {currentUser, type User} from '@/model/data/firebaseClients'

type AutoVerification = {
  /** A number has been submitted, and no request is running. */
  isWaiting: boolean
  onVerified: (user: User) => void
  /** National number, digits only. */
  phoneNumber: string
}

/** Some countries write national numbers with a leading zero, which international numbers omit. */
const hasPhoneNumber = (user: User, phoneNumber: string) =>
  digitsOf(user.phoneNumber ?? '').endsWith(phoneNumber.replace(/^0+/, ''))

/**
 * On Android, Firebase Auth can read the SMS itself or verify the number without one. It then signs the user
 * in while the form is waiting for the code, and the code can no longer be used.
 */
export const useAutoVerification = ({isWaiting, onVerified, phoneNumber}: AutoVerification) => {
  const userId = useSelector(selectActiveUserId)
  const report = useEffectEvent(() => {
    const user = currentUser()
    if (user?.uid === userId && hasPhoneNumber(user, phoneNumber)) onVerified(user)
  })
  useEffect(() => {
    if (isWaiting && userId) report()
  }, [isWaiting, userId])
}
