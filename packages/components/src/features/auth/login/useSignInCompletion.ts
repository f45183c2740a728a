import {useEffect, useEffectEvent, useState} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectUserSettingsFetched} from '@/model/auth/settings/userSettingsSelectors'
import {selectEmailBeingVerified} from '../emailVerification/emailVerificationSelectors'

type SignInCompletion = {
  /** Whether one of the form's own ways has led in. */
  hasSucceeded: boolean
  onComplete: (userId: string) => void
}

/** Reports once that the person is in and their settings have arrived; answers whether it has. */
export const useSignInCompletion = ({hasSucceeded, onComplete}: SignInCompletion) => {
  const activeUserId = useSelector(selectActiveUserId)
  const emailBeingVerified = useSelector(selectEmailBeingVerified)
  const hasSettings = useSelector(selectUserSettingsFetched)
  const [awaitedEmail, setAwaitedEmail] = useState(emailBeingVerified)
  const [isComplete, setIsComplete] = useState(false)

  // Signing in with a mailed code or link happens in front of the form, and may have ended when the
  // form hears of it.
  const isEmailAttemptOver = emailBeingVerified === '' && activeUserId !== ''
  if (emailBeingVerified !== awaitedEmail && !isEmailAttemptOver) {
    setAwaitedEmail(emailBeingVerified)
  }

  const isIn = activeUserId !== '' && (hasSucceeded || awaitedEmail !== '')
  if (isIn && hasSettings && !isComplete) setIsComplete(true)
  if (isComplete && !activeUserId) setIsComplete(false)

  const complete = useEffectEvent(() => onComplete(activeUserId))
  useEffect(() => {
    if (isComplete) complete()
  }, [isComplete])

  return isComplete
}
