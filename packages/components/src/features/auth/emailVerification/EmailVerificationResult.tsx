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

/** Dialog above all screens while the user signs in by email or verifies an email address. */
export function EmailVerificationResult() {
  const activeUserId = useSelector(selectActiveUserId)
  const email = useSelector(selectEmailBeingVerified)
  const ownerId = useSelector(selectEmailVerificationUserId)
  const secret = useSelector(selectEmailVerificationSecret)
  // At app start, the signed-in user is loaded a moment later.
  const isOpen = email !== '' && (ownerId === '' || ownerId === activeUserId)
  return isOpen ? <EmailVerification email={email} key={secret} secret={secret} /> : null
}

function EmailVerification({email, secret}: {email: string; secret: string}) {
  const dispatch = useAppDispatch()
  const {BUILD_VARIANT_STRING: build} = useZorviConfig()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const activeUserId = useSelector(selectActiveUserId)
  const currentEmail = useSelector(selectAuthEmail)
  const isNewLogin = useSelector(selectEmailVerificationIsNewLogin)
  const signInLink = useSelector(selectSignInWithEmailLink)
  const areSettingsLoaded = useSelector(selectUserSettingsFetched)
  const [hasSucceeded, setHasSucceeded] = useState(false)
  const isCanceled = useRef(false)
  const isSignedIn = useRef(false)
  const isDone = hasSucceeded && activeUserId !== '' && areSettingsLoaded

  // A signed-in user was asked to verify their address before another action, which they can now retry.
  const isForSignedInUser = useSelector(selectEmailVerificationUserId) !== ''
  const finish = useEffectEvent(() => {
    dispatch(SignInWithEmailReset())
    if (isForSignedInUser && !isNewLogin) showSnackbar({text: t('emailVerification:confirmed')})
  })
  useEffect(() => {
    if (isDone) finish()
  }, [isDone])

  // Firebase Auth can't cancel a running sign-in, so a user who has canceled it is signed out afterwards.
  const signOutIfCanceled = () => {
    if (isCanceled.current && isSignedIn.current) dispatch(UserInitiatedSignOutAction())
  }

  const signIn = async (link = signInLink) => {
    if (activeUserId) return activeUserId
    if (!(await isEmailSignInLink(link))) throw new Error('invalid-signin-link')
    const {user} = await signInWithEmailLink(FirebaseAuth(), email, link)
    isSignedIn.current = true
    signOutIfCanceled()
    return user.uid
  }

  const handleNewLogin = async (closedLogins: readonly string[] = []) => {
    await dispatch(LoginService.handleNewSignInAddress(email, logger))
    const closed = closedLogins.map(name =>
      t('emailVerification:closedLogin', {email: currentEmail, name}),
    )
    // Also shown if the user has canceled, because the address has already changed.
    showSnackbar({
      // Stays open until closed: a user who misses it might create a second account with the old sign-in
      // method.
      ...(closed.length > 0 && {autoDismissTimeoutMs: null}),
      header: t('userSettings:emailUpdated'),
      text: [t('emailVerification:newLogin', {email}), ...closed].join(textSeparator()),
    })
  }

  const verifyByCode = async (code: string) => {
    const closedLogins = await AuthFirebase.VerifiedWithVerificationCode(build, email, secret, code)
    if (isNewLogin) await handleNewLogin(closedLogins)
  }

  // The address has already changed if the app was closed before it received the response.
  const [wasChanged] = useState(isNewLogin && currentEmail === email.toLowerCase())
  const finishIfChanged = useEffectEvent(async (isOpen: () => boolean) => {
    if (!isNewLogin) return
    const isChanged = wasChanged || (await LoginService.getSignInAddress()) === email.toLowerCase()
    if (!isChanged || !isOpen()) return
    dispatch(SignInWithEmailReset())
    await handleNewLogin()
  })
  useEffect(() => {
    let isOpen = true
    // If this fails, the user can still enter the code.
    finishIfChanged(() => isOpen).catch(() => undefined)
    return () => {
      isOpen = false
    }
  }, [])
  if (wasChanged) return null

  return (
    <PureEmailVerificationResult
      activeUserId={activeUserId}
      currentEmail={isNewLogin ? currentEmail : undefined}
      email={email}
      isForSignedInUser={isForSignedInUser}
      onObsolete={() => dispatch(SignInWithEmailReset())}
      onReset={() => {
        isCanceled.current = true
        dispatch(SignInWithEmailReset())
        signOutIfCanceled()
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
