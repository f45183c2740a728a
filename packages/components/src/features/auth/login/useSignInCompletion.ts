import {useEffect, useEffectEvent, useState} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectUserSettingsFetched} from '@/model/auth/settings/userSettingsSelectors'
import {selectEmailBeingVerified} from '../emailVerification/emailVerificationSelectors'

type SignInCompletion = {
  /** Whether signing in with one of the form's methods has succeeded. */
  hasSucceeded: boolean
  onComplete: (userId: string) => void
}

/**
 * Calls `onComplete` once when the user is signed in and their settings have loaded. Returns whether that is
 * the case.
 */
export const useSignInCompletion = ({hasSucceeded, onComplete}: SignInCompletion) => {
  const activeUserId = useSelector(selectActiveUserId)
  const emailBeingVerified = useSelector(selectEmailBeingVerified)
  const hasSettings = useSelector(selectUserSettingsFetched)
  const [pendingEmail, setPendingEmail] = useState(emailBeingVerified)
  const [isComplete, setIsComplete] = useState(false)

  // Email codes and links are handled by a dialog above the form, which may close before the form re-renders.
  const isEmailAttemptOver = emailBeingVerified === '' && activeUserId !== ''
  if (emailBeingVerified !== pendingEmail && !isEmailAttemptOver) {
    setPendingEmail(emailBeingVerified)
  }

  const isSignedIn = activeUserId !== '' && (hasSucceeded || pendingEmail !== '')
  if (isSignedIn && hasSettings && !isComplete) setIsComplete(true)
  if (isComplete && !activeUserId) setIsComplete(false)

  const complete = useEffectEvent(() => onComplete(activeUserId))
  useEffect(() => {
    if (isComplete) complete()
  }, [isComplete])

  return isComplete
}
