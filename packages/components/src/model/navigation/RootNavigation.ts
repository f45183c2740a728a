import {
  CommonActions,
  createNavigationContainerRef,
  DrawerActions,
  getActionFromState,
  type NavigationAction,
  type ParamListBase,
  StackActions,
} from '@react-navigation/native'
import {selectActiveUserId, type AuthRootState} from '@/model/auth/authSelectors'
import {LoadOneUserChatState} from '@/model/chat/ChatFirebase'
import {ACTION_PUSH_THREAD} from '@/model/chat/threadsActions'
import {AllSupportChatsSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {THREAD_TYPE_SUPPORT} from '@/model/chat/threadTypes'
import type {AppThunk} from '@/model/store/thunk'
import {openAppLink} from './links/appLinks'
import {ZorviLinks} from './links/ZorviLinks'
import {hasPersonalArea, homeOfOtherGroup, mergeIntoOpenHome} from './otherGroup'
import {isInsideStack, type ScreenParams, type ScreenState} from './routeState'
import type {ParamsOf, DestinationName} from './screenTable'
import {isPersonalArea, rootOfStack, type StackName, StackRoots} from './stackRoots'
import {tabOfStack} from './tabs'

export type NavigationOptions = {push?: boolean; replace?: boolean}

/** The arguments after the name: `params` is optional if the screen or stack needs none. */
type NavigateArgs<Name extends DestinationName> =
  undefined extends ParamsOf<Name>
    ? [params?: ParamsOf<Name>, options?: NavigationOptions]
    : [params: ParamsOf<Name>, options?: NavigationOptions]

export const navigatorRef = createNavigationContainerRef<ParamListBase>()

/**
 * Becomes true when the first NavigationContainer is ready, and stays true while another one
 * mounts.
 */
export const isReadyRef = {current: false}

const canNavigate = () => isReadyRef.current && navigatorRef.isReady()

const dispatch = (action: NavigationAction) => {
  if (canNavigate()) navigatorRef.dispatch(action)
}

/**
 * Adds `pop` at every level: a screen that is already in its stack is returned to, not pushed
 * again.
 */
const withPop = (params: ScreenParams): ScreenParams => {
  if (typeof params.screen !== 'string') return params
  const inner = params.params
  return {...params, params: inner && withPop({...inner}), pop: true}
}

/** Opening a screen from the login screen replaces it, so that going back doesn't return to it. */
const isOnLoginScreen = () => navigatorRef.getCurrentRoute()?.name === 'LoginScreen'

/** Called before opening a screen, which the open drawer would cover. */
const closeDrawer = () => {
  const {key, type} = navigatorRef.getRootState() ?? {}
  if (type === 'drawer') dispatch({...DrawerActions.closeDrawer(), target: key})
}

const isTopLevel = (name: string) =>
  name !== 'SignedOutStack' && !!navigatorRef.getRootState()?.routeNames.includes(name)

type MountedState = {
  index?: number
  key?: string
  routeNames?: readonly string[]
  routes: readonly {name: string; params?: object; state?: MountedState}[]
}

/** The innermost open navigator that contains the screen or stack. */
const findNavigatorWith = (name: string) => {
  let state: MountedState | undefined = navigatorRef.getRootState()
  while (state && !state.routeNames?.includes(name)) state = state.routes[state.index ?? 0]?.state
  return state
}

const isWithinReach = (name: string) => findNavigatorWith(name) !== undefined

/** The parent of a stack that the open navigators don't contain. */
const findParentOfArea = (name: string) => {
  if (name === 'GroupAdminStack') return 'GroupSettingsStack'
  if (Object.hasOwn(tabOfStack, name)) return 'Home'
  return isPersonalArea({name}) ? 'DiscoveryStack' : undefined
}

const push = (name: string, params?: ScreenParams) => dispatch(StackActions.push(name, params))

const replace = (name: string, params?: ScreenParams) =>
  dispatch(StackActions.replace(name, params))

/** Goes home if there is nothing to go back to, such as after opening a link. */
const goBackOrHome = (action: NavigationAction) => {
  if (navigatorRef.isReady() && !navigatorRef.canGoBack()) openAppLink(ZorviLinks.Home())
  else dispatch(action)
}

type FindScreenState = (name: string, params: ScreenParams) => ScreenState | undefined

/**
 * Builds the state for a screen that no open navigator contains. Set by the app shell, which knows
 * the screen table.
 */
let findScreenState: FindScreenState = () => undefined

const go = (name: string, params: ScreenParams = {}, options: NavigationOptions = {}): void => {
  if (!canNavigate()) return
  if (!isWithinReach(name)) {
    const parent = findParentOfArea(name)
    if (parent) return go(parent, {params, screen: name})
    const state = findScreenState(name, params)
    if (state) return openState(state)
  }
  if (options.replace) return replace(name, params)
  if (options.push) return push(name, params)
  const target = withPop(params)
  if (isOnLoginScreen() && isTopLevel(name)) {
    navigatorRef.resetRoot({routes: [{name, params: target}]})
  } else dispatch(CommonActions.navigate(name, target, {pop: true}))
}

const navigate = <Name extends DestinationName>(
  name: Name,
  ...[params, options]: NavigateArgs<Name>
) => go(name, {...params}, options)

/**
 * Lists each stack's first screen, so that a link adds to an open stack instead of replacing it.
 */
const stacksWith = (screens: object) =>
  Object.fromEntries(
    Object.entries(StackRoots).map(([name, initialRouteName]) => [
      name,
      {initialRouteName, screens},
    ]),
  )

const buildLinkingConfig = () => {
  const stacks = stacksWith(stacksWith({}))
  return {screens: {...stacks, Home: {screens: stacks}}}
}

let linkingConfig: ReturnType<typeof buildLinkingConfig> | undefined

export const actionOfState = (state: ScreenState) =>
  getActionFromState(state, (linkingConfig ??= buildLinkingConfig()))

const findPersonalArea = (state?: ScreenState): ScreenState['routes'][number] | undefined => {
  const route = state?.routes.at(-1)
  return route && (isPersonalArea(route) ? route : findPersonalArea(route.state))
}

/**
 * The tab whose first screen the state opens, if the tab bar is on the screen. Only the group's id may be passed
 * to it: a link from a notification can contain more, such as a referrer.
 */
const findTabToOpen = ({routes: [{name, state}]}: ScreenState) => {
  const tab = name === 'Home' ? state?.routes.at(-1) : undefined
  const [first, ...others] = tab?.state?.routes ?? []
  const isFirst = first?.name === rootOfStack(tab?.name ?? '') && others.length === 0
  const hasOnlyGroup = Object.keys(first?.params ?? {}).every(param => param === 'communityId')
  return tab && isFirst && hasOnlyGroup && isWithinReach(tab.name)
    ? (tab.name as StackName)
    : undefined
}

/** Opens the screen that a link names. */
const openState = (state: ScreenState): void => {
  if (!canNavigate()) return
  closeDrawer()
  const isLeavingLogin = isOnLoginScreen() && state.routes.at(-1)?.name !== 'SignedOutStack'
  if (isLeavingLogin) return navigatorRef.resetRoot(state)
  // Personal screens open on top of the current screen, and going back returns to it.
  const area = findPersonalArea(state)
  const screen = area?.state?.routes.at(-1)
  if (area && screen && isWithinReach(area.name)) {
    return go(area.name, {params: {...screen.params}, screen: screen.name})
  }
  const tab = findTabToOpen(state)
  if (tab) openTab(tab)
  else openExactly(state)
}

/** The deepest screen that a link opens, if it isn't the first screen of its stack. */
const screenAboveFirst = ({routes: [{name, state}]}: ScreenState) => {
  const stack = name === 'Home' ? state?.routes.at(-1)?.state : state
  return stack?.routes.slice(1).at(-1)
}

type Screen = {name: string; params?: object}

const isOpenScreen = (
  {name, params = {}}: Screen,
  open: Screen | undefined = navigatorRef.getCurrentRoute(),
) => {
  const openParams: ScreenParams = {...open?.params}
  return (
    open?.name === name && Object.entries(params).every(([id, value]) => openParams[id] === value)
  )
}

/** An event's chat opens from the topics on another of these than from a link. */
const chatScreens: readonly string[] = [
  'DirectChatScreen',
  'EventChatScreen',
  'PublicEventChatScreen',
  'TopicsChatScreen',
] satisfies DestinationName[]

const threadOf = ({name, params}: Screen) =>
  chatScreens.includes(name) ? Reflect.get(params ?? {}, 'threadId') : undefined

/** Whether the state opens the conversation that is already on the screen. */
const isOpenChat = ({routes}: ScreenState): boolean => {
  const route = routes.at(-1)
  const open = navigatorRef.getCurrentRoute()
  if (!route || !open) return false
  if (route.state) return isOpenChat(route.state)
  return threadOf(open) !== undefined && threadOf(open) === threadOf(route)
}

/** Opens a screen of a group that was not the active one. */
const openOtherGroup = (state: ScreenState) => {
  if (!canNavigate()) return
  closeDrawer()
  navigatorRef.resetRoot(homeOfOtherGroup(state, navigatorRef.getRootState()))
}

const getOpenRoute = () => {
  const {index = 0, routes = []} = (canNavigate() && navigatorRef.getRootState()) || {}
  return routes[index]
}

const isAtHome = () => getOpenRoute()?.name === 'Home'

/** True while Home loads its group or shows a gate (such as the paywall) instead of the tabs. */
const isAtHomeWithoutTabs = () => isAtHome() && !getOpenRoute()?.state

/**
 * The personal screen that the state opens, if another one of its kind is open, such as another direct chat.
 * `openState` would replace that one, and discard its unsent photos.
 */
const findOtherPersonalScreen = (state: ScreenState) => {
  const area = findPersonalArea(state)
  const screen = area && screenAboveFirst({routes: [area]})
  const isSameKind = screen && screen.name === navigatorRef.getCurrentRoute()?.name
  return isSameKind &&
    isInsideStack(navigatorRef.getRootState(), area.name) &&
    !isOpenScreen(screen)
    ? screen
    : undefined
}

/**
 * Opens a pressed link or notification on top of the current screen (such as the inbox), so that
 * going back returns there. For another group, Home is rebuilt: its open screens would show and
 * change the wrong group.
 */
const openAbove = (state: ScreenState, isOtherGroup = false): void => {
  if (!canNavigate()) return
  closeDrawer()
  if (!isOtherGroup && isOpenChat(state)) return
  const otherPersonalScreen = isOtherGroup ? undefined : findOtherPersonalScreen(state)
  if (otherPersonalScreen) return push(otherPersonalScreen.name, {...otherPersonalScreen.params})
  const screen = screenAboveFirst(state)
  const isInReach = screen && !screen.state && isWithinReach(screen.name)
  if (isOtherGroup && (isAtHome() || !isInReach)) return openOtherGroup(state)
  if (!screen || isPersonalArea(screen)) return openState(state)
  if (isOpenScreen(screen)) return
  if (isInReach) return push(screen.name, {...screen.params})
  const open = navigatorRef.getRootState()
  if (state.routes[0].name !== 'Home' || !hasPersonalArea(open)) return openState(state)
  navigatorRef.resetRoot(mergeIntoOpenHome(homeOfOtherGroup(state, open), open))
}

/** Opens the first screen of a tab of the open group. */
const openTab = (name: StackName) => {
  if (!canNavigate()) return
  const first = StackRoots[name]
  const tab = findNavigatorWith(name)?.routes.find(route => route.name === name)
  const {key, routes = []} = tab?.state ?? {}
  const isAtFirst = tab && (routes.at(-1)?.name ?? first) === first
  if (!isAtFirst && routes[0]?.name !== first) return go(name, {screen: first})
  // Passing params would re-render every screen on the path, once per navigator, and close an unsaved form without
  // asking.
  dispatch(CommonActions.navigate(name))
  if (!isAtFirst) dispatch({...StackActions.popToTop(), target: key})
}

/** Opens a screen in a tab of the open group, above the tab's other screens. */
const openInTab = (name: StackName, screen: string, params: ScreenParams) => {
  if (!canNavigate()) return
  const tab = findNavigatorWith(name)?.routes.find(route => route.name === name)
  // The tab hasn't been open yet.
  if (!tab?.state) return go(name, {params, screen})
  // Passing the screen as a parameter would close an unsaved form without asking.
  dispatch(CommonActions.navigate(name))
  if (!isOpenScreen({name: screen, params}, tab.state.routes.at(-1))) push(screen, params)
}

/** Opens a screen in exactly the stack that the state names, wherever the user is. */
const openExactly = (state: ScreenState) => {
  if (!canNavigate()) return
  closeDrawer()
  const action = actionOfState(state)
  if (action) dispatch({target: navigatorRef.getRootState()?.key, ...action})
}

const navigateToDirectChat =
  (
    threadId: string,
    threadType: string,
    options?: NavigationOptions,
  ): AppThunk<void, AuthRootState> =>
  (dispatchToStore, getState) => {
    dispatchToStore(ACTION_PUSH_THREAD({threadId}))
    void dispatchToStore(LoadOneUserChatState(threadType, threadId, selectActiveUserId(getState())))
    navigate('DirectChatScreen', {threadId}, options)
  }

/** Navigates outside of React. Calls before the navigator is ready are ignored. */
export const RootNavigation = {
  goBack: () => goBackOrHome(CommonActions.goBack()),
  /** Closes the given number of screens at once. */
  goBackBy: (screens: number) => goBackOrHome(StackActions.pop(screens)),
  isAtHomeWithoutTabs,
  isAtHome,
  isWithinReach: (name: string) => canNavigate() && isWithinReach(name),
  navigate,
  navigateToDirectChat,
  setFindScreenState: (find: FindScreenState) => {
    findScreenState = find
  },
  navigateToUserProfile: (params: ParamsOf<'ProfileDetail'>) =>
    navigate('ProfileDetail', params, {push: true}),
  /** Opens the first screen of a tab for a group that was not the active one. */
  openOtherGroupAt: (name: StackName) =>
    openOtherGroup({routes: [{name: 'Home', state: {routes: [{name}]}}]}),
  openAbove,
  openExactly,
  openInTab,
  openDrawer: () => dispatch(DrawerActions.openDrawer()),
  openOtherGroup,
  openState,
  openTab,
  pushSupportChat: (): AppThunk<void, ThreadsRootState> => (dispatchToStore, getState) => {
    const [chat] = AllSupportChatsSelector(getState())
    if (chat?.threadId) dispatchToStore(navigateToDirectChat(chat.threadId, THREAD_TYPE_SUPPORT))
  },
  reset: (state: ScreenState) => {
    if (canNavigate()) navigatorRef.resetRoot(state)
  },
}
