import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {AuthFirebase} from '@/model/auth/AuthFirebase'
import {selectActiveUserId, selectAnonymousUserId} from '@/model/auth/authSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {selectEmailVerificationSecret} from './emailVerificationSelectors'

/** While somebody signs in by e-mail, waits for the mailed link to be opened anywhere. */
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
