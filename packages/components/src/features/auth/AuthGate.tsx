import {useQueryClient} from '@tanstack/react-query'
import {type ReactNode, useEffect, useEffectEvent, useState} from 'react'
import {useSelector, useStore} from 'react-redux'
import {LaunchArgumentOverrides} from '@/config/LaunchArgumentOverrides'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  SignedInAction,
  SignedOutAction,
  SigningInAction,
  SigningOutAction,
  UpdateAuthProvider,
} from '@/model/auth/authActions'
import {selectAuthState} from '@/model/auth/authSelectors'
import {LoginService} from '@/model/auth/LoginService'
import {pickAuthProvider} from '@/model/auth/pickAuthProvider'
import {
  selectHasSettingsOfOtherUser,
  type UserSettingsRootState,
} from '@/model/auth/settings/userSettingsSelectors'
import {type AuthMachineState, useAuthMachine} from '@/model/auth/useAuthMachine'
import {useSyncPhoneNumber} from '@/model/auth/useSyncPhoneNumber'
import {clearQueryCache} from '@/model/data/calls/queryClient'
import {getErrorCode} from '@/model/data/getErrorCode'
import {CleanUpAllSharedListeners} from '@/model/data/database/Listeners'
import {FirebaseAuth, fetchClaims} from '@/model/data/FirebaseAuth'
import {
  currentUser,
  onAuthStateChanged,
  persistedUser,
  signOut,
  type User,
} from '@/model/data/firebaseClients'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {isSigningOut} from '@/model/notifications/push/signOutState'
import {ActionCustomClaimsLoaded} from '@/model/store/uiActions'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {useHasOpened} from '@/ui/overlays/layers/useHasOpened'

const tokenRefreshDelay = 120_000
const signedOutAlertDelay = 1000

type Later = (run: () => unknown, delay: number) => void

const isRejectedToken = (code: string) =>
  code === 'auth/invalid-user-token' || code === 'auth/user-token-expired'

type Report = {isAnonymous: boolean; isLoaded: boolean; userId: string}

/** What the client will say, as far as it is known before it does. */
const expectedReport = (): Report => {
  const user = persistedUser()
  return user && !isSigningOut(user.uid)
    ? {isAnonymous: user.isAnonymous, isLoaded: true, userId: user.uid}
    : {isAnonymous: true, isLoaded: false, userId: ''}
}

/** Follows who the authentication client says is signed in; the store and the screens follow it. */
export function AuthGate({children}: {children?: ReactNode}) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const queryClient = useQueryClient()
  const store = useStore<UserSettingsRootState>()
  const {t} = useTranslation()
  const authState = useSelector(selectAuthState)
  const [report, setReport] = useState(expectedReport)
  const [alertText, setAlertText] = useState<readonly string[] | null>(null)
  const isAlertNeeded = useHasOpened(alertText !== null)

  /** The client can lose or change its user while the app is closed, and the store was kept. */
  const forgetOthersThan = (userId: string) => {
    if (selectHasSettingsOfOtherUser(store.getState(), userId)) dispatch(SigningOutAction())
  }

  const mirror = ({context, value}: AuthMachineState) => {
    if (value === 'signingIn') {
      forgetOthersThan(context.userId)
      dispatch(SigningInAction())
    }
    if (value === 'signedIn') dispatch(SignedInAction(context.userId))
    if (value === 'signingOut') dispatch(SigningOutAction())
    if (value === 'signedOut') {
      forgetOthersThan('')
      dispatch(SignedOutAction(context.anonymousUserId))
    }
  }

  const signOutService = async () => {
    await dispatch(LoginService.signOut(logger))
    clearQueryCache(queryClient)
    if (!currentUser()) navigation.goToIntroductionScreen()
  }

  useAuthMachine({
    authState,
    firebaseAuthLoaded: report.isLoaded,
    firebaseUserId: report.userId,
    isAnonymous: report.isAnonymous,
    isReportCurrent: () => report.userId === (currentUser()?.uid ?? ''),
    onStateChanged: mirror,
    signingInService: userId => dispatch(LoginService.handleSignIn(userId, logger)),
    signingOutService: signOutService,
  })
  useSyncPhoneNumber()

  const forceSignOut = (later: Later) => {
    signOut(FirebaseAuth()).catch(error => logger.logError(error, 'error handling sign-out'))
    later(() => {
      // Whoever has signed in since has nothing to do with it.
      if (currentUser()) return
      CleanUpAllSharedListeners()
      navigation.goToIntroductionScreen()
      if (LaunchArgumentOverrides.useFirebaseEmulators) return
      setAlertText([t('shared:signedOutAlert'), t('shared:signedOutAlertSubText')])
    }, signedOutAlertDelay)
  }

  const loadClaims = async (user: User) => {
    const claims = await fetchClaims(user)
    if (currentUser()?.uid !== user.uid) return
    dispatch(ActionCustomClaimsLoaded({admin: claims.admin, sb: claims.sb}))
  }

  const readClaims = async (user: User, providerId: string, later: Later) => {
    try {
      await loadClaims(user)
    } catch (error) {
      const errorCode = getErrorCode(error)
      // The client may have signed the person out itself before it reports the failure.
      const isReplaced = (currentUser()?.uid ?? user.uid) !== user.uid
      const isRejected = isRejectedToken(errorCode) && !isReplaced
      const message = isRejected ? 'user must sign back in' : 'user reload warning'
      logger.logWarning(error, message, {errorCode, providerId})
      if (isRejected) forceSignOut(later)
    }
  }

  const noteReport = (user: User | null, later: Later) => {
    const authProvider = pickAuthProvider(user?.providerData ?? [])
    if (user) {
      void readClaims(user, authProvider, later)
      // For claims that the back end grants just after a registration, and for those that a bad line
      // kept back.
      later(() => loadClaims(user).catch(() => undefined), tokenRefreshDelay)
    }
    setReport({
      isAnonymous: user?.isAnonymous ?? true,
      isLoaded: true,
      userId: user?.uid ?? '',
    })
    dispatch(
      UpdateAuthProvider({
        authEmail: user?.email ?? '',
        authPhoneNumber: user?.phoneNumber ?? '',
        authProvider,
      }),
    )
  }

  const handleReport = useEffectEvent((user: User | null, later: Later) => {
    if (report.isLoaded || !user || !isSigningOut(user.uid)) noteReport(user, later)
    // The client reports again as soon as they have left.
    else dispatch(LoginService.signOut(logger, user.uid)).catch(() => noteReport(user, later))
  })

  useEffect(() => {
    const timers: ReturnType<typeof setTimeout>[] = []
    const later: Later = (run, delay) => void timers.push(setTimeout(run, delay))
    const unsubscribe = onAuthStateChanged(FirebaseAuth(), user => handleReport(user, later))
    return () => {
      unsubscribe()
      timers.forEach(clearTimeout)
    }
  }, [])

  return (
    <>
      {children}
      {isAlertNeeded && <ZorviAlert onDismiss={() => setAlertText(null)} text={alertText} />}
    </>
  )
}
