import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {AuthFirebase} from '@/model/auth/AuthFirebase'
import {selectActiveUserId, selectAnonymousUserId} from '@/model/auth/authSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {selectEmailVerificationSecret} from './emailVerificationSelectors'

/** During an email sign-in, listens for the emailed link being opened on any device. */
export function SignInEmailListeners() {
  const dispatch = useAppDispatch()
  const activeUserId = useSelector(selectActiveUserId)
  const anonymousUserId = useSelector(selectAnonymousUserId)
  const secret = useSelector(selectEmailVerificationSecret)
  const userId = activeUserId || anonymousUserId

  useEffect(() => {
    if (!userId || !secret) return undefined
    dispatch(AuthFirebase.AttachPendingEmailSignInListener(userId, secret))
    return () => AuthFirebase.DetachPendingEmailSignInListener(secret)
  }, [dispatch, secret, userId])

  return null
}
