import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {UserInitiatedSignOutAction} from '@/model/auth/authActions'
import {AuthFirebase} from '@/model/auth/AuthFirebase'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {SignInWithEmailReset} from '@/model/auth/emailVerification/emailVerificationActions'
import {selectUserSettingsFetched} from '@/model/auth/settings/userSettingsSelectors'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {isEmailSignInLink, signInWithEmailLink} from '@/model/data/firebaseClients'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {
  selectEmailBeingVerified,
  selectEmailVerificationSecret,
  selectSignInWithEmailLink,
} from './emailVerificationSelectors'
import {PureEmailVerificationResult} from './PureEmailVerificationResult'

/** Covers every screen while somebody signs in by e-mail. */
export function EmailVerificationResult() {
  const email = useSelector(selectEmailBeingVerified)
  const secret = useSelector(selectEmailVerificationSecret)
  return email ? <RunningAttempt email={email} key={secret} secret={secret} /> : null
}

function RunningAttempt({email, secret}: {email: string; secret: string}) {
  const dispatch = useAppDispatch()
  const {BUILD_VARIANT_STRING: build} = useZorviConfig()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const activeUserId = useSelector(selectActiveUserId)
  const signInLink = useSelector(selectSignInWithEmailLink)
  const areSettingsThere = useSelector(selectUserSettingsFetched)
  const [hasSucceeded, setHasSucceeded] = useState(false)
  const isAbandoned = useRef(false)
  const isSignedIn = useRef(false)
  const isDone = hasSucceeded && activeUserId !== '' && areSettingsThere

  // Somebody signed in was asked on the way to something, which still waits for them.
  const [wasSignedIn] = useState(activeUserId !== '')
  const finish = useEffectEvent(() => {
    dispatch(SignInWithEmailReset())
    if (wasSignedIn) showSnackbar({text: t('emailVerification:confirmed')})
  })
  useEffect(() => {
    if (isDone) finish()
  }, [isDone])

  // The client can't be stopped half-way: whoever has cancelled meanwhile is signed out again.
  const leaveIfAbandoned = () => {
    if (isAbandoned.current && isSignedIn.current) dispatch(UserInitiatedSignOutAction())
  }

  const signIn = async (link = signInLink) => {
    if (activeUserId) return activeUserId
    if (!(await isEmailSignInLink(link))) throw new Error('invalid-signin-link')
    const {user} = await signInWithEmailLink(FirebaseAuth(), email, link)
    isSignedIn.current = true
    leaveIfAbandoned()
    return user.uid
  }

  return (
    <PureEmailVerificationResult
      activeUserId={activeUserId}
      email={email}
      onReset={() => {
        isAbandoned.current = true
        dispatch(SignInWithEmailReset())
        leaveIfAbandoned()
      }}
      onSignIn={signIn}
      onSignInLinkFromVerificationCode={code =>
        AuthFirebase.SignInLinkFromVerificationCode(build, email, secret, code)
      }
      onSuccess={() => setHasSucceeded(true)}
      onVerifiedWithVerificationCode={code =>
        AuthFirebase.VerifiedWithVerificationCode(build, email, secret, code)
      }
      onVerifyEmail={() => AuthFirebase.VerifyEmailDomain(build, email, signInLink)}
      signInLink={signInLink}
    />
  )
}
