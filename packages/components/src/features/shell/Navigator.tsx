import {DefaultTheme, NavigationContainer, type Theme} from '@react-navigation/native'
import {memo, type ReactNode, useEffect, useState} from 'react'
import {StatusBar, StyleSheet, View} from 'react-native'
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
import {isDarkPalette, NewPalette} from '@/ui/look/palette'
import {DrawerNavigator} from './DrawerNavigator'
import {followGroupOfHome} from './home/groupOfHome'
import {followAddressBar} from './links/addressBar'
import {closeBeforeLeaving} from './links/closeBeforeLeaving'
import {LinkDriver, type LinkRootState} from './links/LinkDriver'
import {stateOfScreenAtHome} from './links/screenState'
import {nextTree, noTree} from './treeOfSession'
import {useNotifications} from './useNotifications'

type NavigatorProps = {
  /** Drawn inside the container, once somebody is signed in or out. */
  children?: ReactNode
  /** What opened the app's window, where its shell tells it; empty when nothing did. */
  linkOfWindow?: string
  /** Called when the first screen is about to show: the splash can go. */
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

const useFirstRunMark = () => {
  const dispatch = useAppDispatch()
  const hasRunBefore = useSelector(selectAppHasRunBefore)
  useEffect(() => {
    if (hasRunBefore) return undefined
    const timer = setTimeout(() => dispatch(SetAppHasRunBefore()), 5000)
    return () => clearTimeout(timer)
  }, [dispatch, hasRunBefore])
}

/** The screens of one session: a sign-in keeps them, a sign-out begins anew. */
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
  useFirstRunMark()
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
      {/* An invitation that the app opened with needs no announcement. */}
      {hasScreens && <NewGroupCongratulationsModal />}
      <StatusBar animated barStyle={isDarkPalette ? 'light-content' : 'dark-content'} />
      {tree.isShown && (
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
      )}
    </>
  )
})

/** A way that leads nowhere from here is a fault of ours; people see that nothing happens. */
const warnOfDeadEnd = ({payload, type}: Readonly<{payload?: object; type: string}>) => {
  const name: unknown = payload && Reflect.get(payload, 'name')
  if (__DEV__ && name) console.warn(`There is no way to ${String(name)} from here (${type})`)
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
  const [linking] = useState(() => followAddressBar(driver, getCommunityId))
  const [screenName, setScreenName] = useState('')
  const [followGroup] = useState(() => followGroupOfHome(store))

  useEffect(() => driver.listen(), [driver])
  useEffect(closeBeforeLeaving, [])

  useEffect(() => {
    let isGone = false
    if (!isFirst) driver.forgetLaunchLink()
    void driver.start().then(state => {
      if (!isGone) setInitialState(state)
    })
    return () => {
      isGone = true
    }
  }, [driver, isFirst])

  useEffect(() => logger.setCurrentScreen(screenName), [logger, screenName])

  if (!initialState) return <View style={styles.blank} />

  const noteScreen = () => {
    setScreenName(navigatorRef.getCurrentRoute()?.name ?? '')
    const screens = navigatorRef.getRootState()
    followGroup(screens)
    if (screens) driver.keepScreens({...screens, stale: true} as ScreenState)
  }

  const handleReady = () => {
    isReadyRef.current = true
    safeRegisterSentryNavigationContainer(navigatorRef)
    AppLoggingService.logEvent(AnalyticsEvent.Performance_NavigatorReady)
    noteScreen()
    driver.showWaitingLink()
    onReady?.()
  }

  return (
    <NavigationContainer
      documentTitle={{enabled: false}}
      initialState={initialState}
      linking={linking}
      onReady={handleReady}
      onStateChange={noteScreen}
      onUnhandledAction={warnOfDeadEnd}
      ref={navigatorRef}
      theme={theme}
    >
      <DrawerNavigator />
      {children}
    </NavigationContainer>
  )
}

const styles = StyleSheet.create({blank: {backgroundColor: NewPalette.bg, flex: 1}})
