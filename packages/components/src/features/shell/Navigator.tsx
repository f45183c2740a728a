import {DefaultTheme, NavigationContainer, type Theme} from '@react-navigation/native'
import {memo, type ReactNode, useEffect, useState} from 'react'
import {Platform, StatusBar, StyleSheet, View} from 'react-native'
import {useSelector, useStore} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {NewGroupCongratulationsModal} from '@/features/newGroup/celebration/NewGroupCongratulationsModal'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {AppLoggingService} from '@/model/analytics/AppLoggingService'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {safeRegisterSentryNavigationContainer} from '@/model/analytics/services/errorReporting'
import {selectActiveUserId, selectAuthState} from '@/model/auth/authSelectors'
import {
  selectActiveUserCommunityIds,
  type UserSettingsRootState,
} from '@/model/auth/settings/userSettingsSelectors'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import {SetAppHasRunBefore} from '@/model/navigation/navigationActions'
import {selectAppHasRunBefore} from '@/model/navigation/navigationSelectors'
import {isReadyRef, navigatorRef, RootNavigation} from '@/model/navigation/RootNavigation'
import type {ScreenState} from '@/model/navigation/routeState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {isDarkPalette, NewPalette} from '@/ui/look/palette'
import {DrawerNavigator} from './DrawerNavigator'
import {createGroupRestorer} from './home/groupOfScreen'
import {createLinkingOptions} from './links/addressBar'
import {handleBrowserBack} from './links/handleBrowserBack'
import {LinkDriver, type LinkRootState} from './links/LinkDriver'
import {stateOfScreenAtHome} from './links/screenState'
import {nextTree, noTree} from './sessionTree'
import {useNotifications} from './useNotifications'

type NavigatorProps = {
  /** Rendered inside the NavigationContainer, once the user is signed in or out. */
  children?: ReactNode
  /** The link that opened the app's window, if native code reports it; empty if there is none. */
  linkOfWindow?: string
  /** Called when the first screen is ready, so that the splash screen can close. */
  onReady?: () => void
}

const theme: Theme = {
  ...DefaultTheme,
  colors: {
    ...DefaultTheme.colors,
    background: NewPalette.bg,
    border: NewPalette.grey[200],
    card: NewPalette.bg,
    primary: NewPalette.secondary.base,
    text: NewPalette.fg,
  },
  dark: isDarkPalette,
}

const useMarkFirstRun = () => {
  const dispatch = useAppDispatch()
  const hasRunBefore = useSelector(selectAppHasRunBefore)
  useEffect(() => {
    if (hasRunBefore) return undefined
    const timer = setTimeout(() => dispatch(SetAppHasRunBefore()), 5000)
    return () => clearTimeout(timer)
  }, [dispatch, hasRunBefore])
}

/** The navigation tree of a session: kept on sign-in, recreated after a sign-out. */
const useScreenTree = () => {
  const authState = useSelector(selectAuthState)
  const userId = useSelector(selectActiveUserId)
  const [tree, setTree] = useState(noTree)
  const next = nextTree(tree, authState, userId)
  if (next !== tree) setTree(next)
  return next
}

export const Navigator = memo(function Navigator({
  children,
  linkOfWindow,
  onReady,
}: NavigatorProps) {
  const config = useZorviConfig()
  const logger = useLoggingService()
  const store = useStore<CommunitiesRootState & LinkRootState>()
  const [driver] = useState(() => new LinkDriver({config, linkOfWindow, logger, store}))
  const [hasScreens, setHasScreens] = useState(false)
  const tree = useScreenTree()
  useMarkFirstRun()
  useNotifications(hasScreens)

  useEffect(() => {
    RootNavigation.setFindScreenState((name, params) =>
      stateOfScreenAtHome(name, params, selectActiveUserCommunityIds(store.getState()).length > 0),
    )
  }, [store])

  useEffect(() => {
    AppLoggingService.logEvent(AnalyticsEvent.Performance_NavigatorRendered)
  }, [])

  return (
    <>
      {/*
         Waits for the first screen, because an invitation that launched the app needs no
         announcement.
      */}
      {hasScreens && <NewGroupCongratulationsModal />}
      {/* On iOS, `defaultStatusBar` sets the style. */}
      {Platform.OS === 'android' && (
        <StatusBar animated barStyle={isDarkPalette ? 'light-content' : 'dark-content'} />
      )}
      {tree.isShown ? (
        <ScreenTree
          driver={driver}
          getCommunityId={() => selectActiveCommunityId(store.getState())}
          isFirst={tree.key === 1}
          key={tree.key}
          onReady={() => {
            setHasScreens(true)
            onReady?.()
          }}
        >
          {children}
        </ScreenTree>
      ) : (
        // While signing out. At the start, the splash screen is shown.
        tree.key > 0 && <LoadingScreen />
      )}
    </>
  )
})

/**
 * Users only see that nothing happens when a screen can't be found, so developers get a warning.
 */
const warnAboutUnhandledAction = ({payload, type}: Readonly<{payload?: object; type: string}>) => {
  const name: unknown = payload && Reflect.get(payload, 'name')
  if (__DEV__ && name) console.warn(`Can't navigate to ${String(name)} from here (${type})`)
}

type ScreenTreeProps = Pick<NavigatorProps, 'children' | 'onReady'> & {
  driver: LinkDriver
  getCommunityId: () => string
  isFirst: boolean
}

function ScreenTree({children, driver, getCommunityId, isFirst, onReady}: ScreenTreeProps) {
  const logger = useLoggingService()
  const store = useStore<CommunitiesRootState & UserSettingsRootState>()
  const [initialState, setInitialState] = useState<ScreenState>()
  const [linking] = useState(() => createLinkingOptions(driver, getCommunityId))
  const [screenName, setScreenName] = useState('')
  const [restoreGroup] = useState(() => createGroupRestorer(store))

  useEffect(() => driver.listen(), [driver])
  useEffect(handleBrowserBack, [])

  useEffect(() => {
    let isUnmounted = false
    if (!isFirst) driver.discardLaunchLink()
    void driver.start().then(state => {
      if (!isUnmounted) setInitialState(state)
    })
    return () => {
      isUnmounted = true
    }
  }, [driver, isFirst])

  useEffect(() => logger.setCurrentScreen(screenName), [logger, screenName])

  // At the start, the splash screen is shown.
  if (!initialState) return isFirst ? <View style={styles.blank} /> : <LoadingScreen />

  const handleStateChange = () => {
    setScreenName(navigatorRef.getCurrentRoute()?.name ?? '')
    const screens = navigatorRef.getRootState()
    restoreGroup(screens)
    if (screens) driver.preserveScreens({...screens, stale: true} as ScreenState)
  }

  const handleReady = () => {
    isReadyRef.current = true
    safeRegisterSentryNavigationContainer(navigatorRef)
    AppLoggingService.logEvent(AnalyticsEvent.Performance_NavigatorReady)
    handleStateChange()
    driver.openPendingLink()
    onReady?.()
  }

  return (
    <NavigationContainer
      documentTitle={{enabled: false}}
      initialState={initialState}
      linking={linking}
      onReady={handleReady}
      onStateChange={handleStateChange}
      onUnhandledAction={warnAboutUnhandledAction}
      ref={navigatorRef}
      theme={theme}
    >
      <DrawerNavigator />
      {children}
    </NavigationContainer>
  )
}

const styles = StyleSheet.create({blank: {backgroundColor: NewPalette.bg, flex: 1}})
