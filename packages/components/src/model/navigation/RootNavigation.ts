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
import {isPersonalArea, type StackName, StackRoots} from './stackRoots'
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
    if (state) return open(state)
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
  'GroupFeed_EventChatScreen',
  'GroupFeed_TopicScreen',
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

const getOpenRoute = () => {
  const {index = 0, routes = []} = (canNavigate() && navigatorRef.getRootState()) || {}
  return routes[index]
}

const isAtHome = () => getOpenRoute()?.name === 'Home'

/** True while Home loads its group or shows a gate (such as the paywall) instead of the tabs. */
const isAtHomeWithoutTabs = () => isAtHome() && !getOpenRoute()?.state

/** Opens a tab of the open group: its first screen, or the given one above the tab's other screens. */
const openInTab = (name: StackName, screen?: Screen) => {
  if (!canNavigate()) return
  const first = StackRoots[name]
  const tab = findNavigatorWith(name)?.routes.find(route => route.name === name)
  const {key, routes = []} = tab?.state ?? {}
  const top = routes.at(-1)
  const isMounted = screen ? top : tab && (!top || routes[0].name === first)
  if (!isMounted) return go(name, {params: screen?.params, screen: screen?.name ?? first})
  // Passing params would re-render every screen on the path, once per navigator, and close an unsaved form without
  // asking.
  dispatch(CommonActions.navigate(name))
  if (screen) {
    if (!isOpenScreen(screen, top)) push(screen.name, {...screen.params})
  } else if (top && top.name !== first) dispatch({...StackActions.popToTop(), target: key})
}

/** Opens a screen in exactly the stack that the state names, wherever the user is. */
const openExactly = (state: ScreenState) => {
  if (!canNavigate()) return
  closeDrawer()
  const action = actionOfState(state)
  if (action) dispatch({target: navigatorRef.getRootState()?.key, ...action})
}

type Press = {
  /** Going back returns to the current screen, as after pressing a notification. */
  above?: boolean
  /** The state belongs to a group that is not the active one. */
  isOtherGroup?: boolean
  /** There is nothing to go back to. */
  replace?: boolean
}

/**
 * Opens what the user has pressed: a link, a notification or a tab. The first case that applies decides. Forms with
 * unsaved changes ask before any of them closes their screen: see `LeaveGuard`.
 */
const open = (state: ScreenState, {above, isOtherGroup, replace}: Press = {}): void => {
  if (!canNavigate()) return
  const isLeavingLogin = isOnLoginScreen() && state.routes.at(-1)?.name !== 'SignedOutStack'
  if (replace || isLeavingLogin) return navigatorRef.resetRoot(state)
  closeDrawer()

  const current = navigatorRef.getRootState()
  const area = findPersonalArea(state)
  const [{name, state: home}] = state.routes
  const tab = name === 'Home' && !area ? home?.routes.at(-1) : undefined
  const [first, ...others] = (area ?? tab ?? state.routes[0]).state?.routes ?? []
  const screen = others.at(-1)

  // Another group replaces Home, with all screens in it.
  if (above && screen && !(isOtherGroup && isAtHome())) {
    if (isOpenScreen(screen) || isOpenChat(state)) return
    const isInReach = area
      ? !isOtherGroup && isInsideStack(current, area.name)
      : !screen.state && isWithinReach(screen.name)
    if (isInReach) return push(screen.name, {...screen.params})
  }
  if (isOtherGroup) return navigatorRef.resetRoot(homeOfOtherGroup(state, current))
  // Personal screens open on top of the current screen, and going back returns to it.
  if (area && isWithinReach(area.name)) {
    const {name: inner, params} = screen ?? first
    return go(area.name, {params: {...params}, screen: inner})
  }
  if (above && screen && tab && hasPersonalArea(current)) {
    return navigatorRef.resetRoot(mergeIntoOpenHome(homeOfOtherGroup(state, current), current))
  }
  // A link can contain more than the group's id, such as a referrer, which `openInTab` wouldn't pass on.
  const hasOnlyGroup = Object.keys(first?.params ?? {}).every(param => param === 'communityId')
  if (tab && !screen && hasOnlyGroup) return openInTab(tab.name as StackName)
  openExactly(state)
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
  open,
  openDrawer: () => dispatch(DrawerActions.openDrawer()),
  openExactly,
  openInTab,
  pushSupportChat: (): AppThunk<void, ThreadsRootState> => (dispatchToStore, getState) => {
    const [chat] = AllSupportChatsSelector(getState())
    if (chat?.threadId) dispatchToStore(navigateToDirectChat(chat.threadId, THREAD_TYPE_SUPPORT))
  },
  reset: (state: ScreenState) => {
    if (canNavigate()) navigatorRef.resetRoot(state)
  },
}
