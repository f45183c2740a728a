import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {UserInitiatedSignOutAction} from '@/model/auth/authActions'
import {AuthFirebase} from '@/model/auth/AuthFirebase'
import {selectActiveUserId, selectAuthEmail} from '@/model/auth/authSelectors'
import {SignInWithEmailReset} from '@/model/auth/emailVerification/emailVerificationActions'
import {LoginService} from '@/model/auth/LoginService'
import {selectUserSettingsFetched} from '@/model/auth/settings/userSettingsSelectors'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {isEmailSignInLink, signInWithEmailLink} from '@/model/data/firebaseClients'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {textSeparator} from '@/translations/textSeparator'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {
  selectEmailBeingVerified,
  selectEmailVerificationIsNewLogin,
  selectEmailVerificationSecret,
  selectEmailVerificationUserId,
  selectSignInWithEmailLink,
} from './emailVerificationSelectors'
import {PureEmailVerificationResult} from './PureEmailVerificationResult'

/** Covers every screen while somebody signs in by e-mail, or proves that an address is theirs. */
export function EmailVerificationResult() {
  const activeUserId = useSelector(selectActiveUserId)
  const email = useSelector(selectEmailBeingVerified)
  const ownerId = useSelector(selectEmailVerificationUserId)
  const secret = useSelector(selectEmailVerificationSecret)
  // At a start, who is signed in is known a moment later.
  const isOpen = email !== '' && (ownerId === '' || ownerId === activeUserId)
  return isOpen ? <RunningAttempt email={email} key={secret} secret={secret} /> : null
}

function RunningAttempt({email, secret}: {email: string; secret: string}) {
  const dispatch = useAppDispatch()
  const {BUILD_VARIANT_STRING: build} = useZorviConfig()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const activeUserId = useSelector(selectActiveUserId)
  const formerEmail = useSelector(selectAuthEmail)
  const isNewLogin = useSelector(selectEmailVerificationIsNewLogin)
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
    if (wasSignedIn && !isNewLogin) showSnackbar({text: t('emailVerification:confirmed')})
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

  const noteNewLogin = async (closedLogins: readonly string[] = []) => {
    await dispatch(LoginService.handleNewSignInAddress(email, logger))
    const closed = closedLogins.map(name =>
      t('emailVerification:closedLogin', {email: formerEmail, name}),
    )
    // Also to whoever has cancelled too late.
    showSnackbar({
      // Who misses it would begin a second account by the old way.
      ...(closed.length > 0 && {autoDismissTimeoutMs: null}),
      header: t('userSettings:emailUpdated'),
      text: [t('emailVerification:newLogin', {email}), ...closed].join(textSeparator()),
    })
  }

  const verifyByCode = async (code: string) => {
    const closedLogins = await AuthFirebase.VerifiedWithVerificationCode(build, email, secret, code)
    if (isNewLogin) await noteNewLogin(closedLogins)
  }

  // The app may have been closed between the change and its answer.
  const [wasCounting] = useState(isNewLogin && formerEmail === email.toLowerCase())
  const endIfCounting = useEffectEvent(async (isOpen: () => boolean) => {
    if (!isNewLogin) return
    const isCounting =
      wasCounting || (await LoginService.getSignInAddress()) === email.toLowerCase()
    if (!isCounting || !isOpen()) return
    dispatch(SignInWithEmailReset())
    await noteNewLogin()
  })
  useEffect(() => {
    let isOpen = true
    // Without an answer the same code will do.
    endIfCounting(() => isOpen).catch(() => undefined)
    return () => {
      isOpen = false
    }
  }, [])
  if (wasCounting) return null

  return (
    <PureEmailVerificationResult
      activeUserId={activeUserId}
      email={email}
      formerEmail={isNewLogin ? formerEmail : undefined}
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
      onVerifiedWithVerificationCode={verifyByCode}
      onVerifyEmail={() => AuthFirebase.VerifyEmailDomain(build, email, signInLink)}
      signInLink={signInLink}
    />
  )
}
