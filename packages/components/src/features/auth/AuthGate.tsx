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

type Schedule = (run: () => unknown, delay: number) => void

const isRejectedToken = (code: string) =>
  code === 'auth/invalid-user-token' || code === 'auth/user-token-expired'

type AuthReport = {isAnonymous: boolean; isLoaded: boolean; userId: string}

/** The persisted user, until Firebase Auth reports the current one. */
const getInitialReport = (): AuthReport => {
  const user = persistedUser()
  return user && !isSigningOut(user.uid)
    ? {isAnonymous: user.isAnonymous, isLoaded: true, userId: user.uid}
    : {isAnonymous: true, isLoaded: false, userId: ''}
}

/** Updates the store and the session when Firebase Auth reports another user. */
export function AuthGate({children}: {children?: ReactNode}) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const queryClient = useQueryClient()
  const store = useStore<UserSettingsRootState>()
  const {t} = useTranslation()
  const authState = useSelector(selectAuthState)
  const [report, setReport] = useState(getInitialReport)
  const [alertText, setAlertText] = useState<readonly string[] | null>(null)
  const isAlertNeeded = useHasOpened(alertText !== null)

  /**
   * Firebase Auth may report another user than the persisted store, if it changed while the app was closed.
   */
  const clearOtherUserData = (userId: string) => {
    if (selectHasSettingsOfOtherUser(store.getState(), userId)) dispatch(SigningOutAction())
  }

  const handleStateChanged = ({context, value}: AuthMachineState) => {
    if (value === 'signingIn') {
      clearOtherUserData(context.userId)
      dispatch(SigningInAction())
    }
    if (value === 'signedIn') dispatch(SignedInAction(context.userId))
    if (value === 'signingOut') dispatch(SigningOutAction())
    if (value === 'signedOut') {
      clearOtherUserData('')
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
    onStateChanged: handleStateChanged,
    signingInService: userId => dispatch(LoginService.handleSignIn(userId, logger)),
    signingOutService: signOutService,
  })
  useSyncPhoneNumber()

  const forceSignOut = (schedule: Schedule) => {
    signOut(FirebaseAuth()).catch(error => logger.logError(error, 'error handling sign-out'))
    schedule(() => {
      // Another user may have signed in meanwhile.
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

  const readClaims = async (user: User, providerId: string, schedule: Schedule) => {
    try {
      await loadClaims(user)
    } catch (error) {
      const errorCode = getErrorCode(error)
      // Firebase Auth may sign the user out before it reports the error.
      const isReplaced = (currentUser()?.uid ?? user.uid) !== user.uid
      const isRejected = isRejectedToken(errorCode) && !isReplaced
      const message = isRejected ? 'user must sign back in' : 'user reload warning'
      logger.logWarning(error, message, {errorCode, providerId})
      if (isRejected) forceSignOut(schedule)
    }
  }

  const storeReport = (user: User | null, schedule: Schedule) => {
    const authProvider = pickAuthProvider(user?.providerData ?? [])
    if (user) {
      void readClaims(user, authProvider, schedule)
      // Loads the claims again: the back end may grant them shortly after a registration, or the first
      // request may have failed.
      schedule(() => loadClaims(user).catch(() => undefined), tokenRefreshDelay)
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

  const handleReport = useEffectEvent((user: User | null, schedule: Schedule) => {
    if (report.isLoaded || !user || !isSigningOut(user.uid)) storeReport(user, schedule)
    // Completes a sign-out that was interrupted. Firebase Auth then reports that no user is signed in.
    else dispatch(LoginService.signOut(logger, user.uid)).catch(() => storeReport(user, schedule))
  })

  useEffect(() => {
    const timers: ReturnType<typeof setTimeout>[] = []
    const schedule: Schedule = (run, delay) => void timers.push(setTimeout(run, delay))
    const unsubscribe = onAuthStateChanged(FirebaseAuth(), user => handleReport(user, schedule))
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
