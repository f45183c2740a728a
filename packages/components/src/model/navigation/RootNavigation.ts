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
import {hasPersonalArea, homeOfOtherGroup, insideOpenHome} from './otherGroup'
import type {ScreenParams, ScreenState} from './routeState'
import type {ParamsOf, PlaceName} from './screenTable'
import {isPersonalArea, type StackName, StackRoots} from './stackRoots'
import {tabOfStack} from './tabs'

export type NavigationOptions = {push?: boolean; replace?: boolean}

/** What a place is opened with; a place that needs nothing can be opened without. */
type Way<Name extends PlaceName> =
  undefined extends ParamsOf<Name>
    ? [params?: ParamsOf<Name>, options?: NavigationOptions]
    : [params: ParamsOf<Name>, options?: NavigationOptions]

export const navigatorRef = createNavigationContainerRef<ParamListBase>()

/** Becomes true when the first container is ready and stays so, also between two containers. */
export const isReadyRef = {current: false}

const canNavigate = () => isReadyRef.current && navigatorRef.isReady()

const dispatch = (action: NavigationAction) => {
  if (canNavigate()) navigatorRef.dispatch(action)
}

/** Each navigator on the way returns to the screen when it has it already. */
const returning = (params: ScreenParams): ScreenParams => {
  if (typeof params.screen !== 'string') return params
  const inner = params.params
  return {...params, params: inner && returning({...inner}), pop: true}
}

/** Whoever has signed in doesn't come back to the login screen. */
const isOnLoginScreen = () => navigatorRef.getCurrentRoute()?.name === 'LoginScreen'

/** What opens by itself would stand behind the open drawer. */
const closeDrawer = () => {
  const {key, type} = navigatorRef.getRootState() ?? {}
  if (type === 'drawer') dispatch({...DrawerActions.closeDrawer(), target: key})
}

const isTopLevel = (name: string) =>
  name !== 'SignedOutStack' && !!navigatorRef.getRootState()?.routeNames.includes(name)

type MountedState = {
  index?: number
  routeNames?: readonly string[]
  routes: readonly {name: string; state?: MountedState}[]
}

/** The navigator on the way to the open screen that has the place. */
const findNavigatorWith = (name: string) => {
  let state: MountedState | undefined = navigatorRef.getRootState()
  while (state && !state.routeNames?.includes(name)) state = state.routes[state.index ?? 0]?.state
  return state
}

const isWithinReach = (name: string) => findNavigatorWith(name) !== undefined

/** Where the areas stand that only some screens lead to, for those who are elsewhere. */
const homeOfArea = (name: string) => {
  if (name === 'GroupAdminStack') return 'GroupSettingsStack'
  if (Object.hasOwn(tabOfStack, name)) return 'Home'
  return isPersonalArea({name}) ? 'DiscoveryStack' : undefined
}

const push = (name: string, params?: ScreenParams) => dispatch(StackActions.push(name, params))

const replace = (name: string, params?: ScreenParams) =>
  dispatch(StackActions.replace(name, params))

/** Whoever came by a link has nothing behind them but their home. */
const leave = (action: NavigationAction) => {
  if (navigatorRef.isReady() && !navigatorRef.canGoBack()) openAppLink(ZorviLinks.Home())
  else dispatch(action)
}

type FindElsewhere = (name: string, params: ScreenParams) => ScreenState | undefined

/** Answers where a screen stands that the open ones don't lead to; the frame, which knows, sets it. */
let findElsewhere: FindElsewhere = () => undefined

const go = (name: string, params: ScreenParams = {}, options: NavigationOptions = {}): void => {
  if (!canNavigate()) return
  if (!isWithinReach(name)) {
    const home = homeOfArea(name)
    if (home) return go(home, {params, screen: name})
    const state = findElsewhere(name, params)
    if (state) return openState(state)
  }
  if (options.replace) return replace(name, params)
  if (options.push) return push(name, params)
  const target = returning(params)
  if (isOnLoginScreen() && isTopLevel(name)) {
    navigatorRef.resetRoot({routes: [{name, params: target}]})
  } else dispatch(CommonActions.navigate(name, target, {pop: true}))
}

const navigate = <Name extends PlaceName>(name: Name, ...[params, options]: Way<Name>) =>
  go(name, {...params}, options)

/** Tells which screens are first ones, so that a link adds to an open stack instead of replacing it. */
const stacksWith = (screens: object) =>
  Object.fromEntries(
    Object.entries(StackRoots).map(([name, initialRouteName]) => [
      name,
      {initialRouteName, screens},
    ]),
  )

const describeTree = () => {
  const stacks = stacksWith(stacksWith({}))
  return {screens: {...stacks, Home: {screens: stacks}}}
}

let tree: ReturnType<typeof describeTree> | undefined

export const actionOfState = (state: ScreenState) =>
  getActionFromState(state, (tree ??= describeTree()))

const findPersonalArea = (state?: ScreenState): ScreenState['routes'][number] | undefined => {
  const route = state?.routes.at(-1)
  return route && (isPersonalArea(route) ? route : findPersonalArea(route.state))
}

/** Opens the screen that a link names. */
const openState = (state: ScreenState): void => {
  if (!canNavigate()) return
  closeDrawer()
  const isLeavingLogin = isOnLoginScreen() && state.routes.at(-1)?.name !== 'SignedOutStack'
  if (isLeavingLogin) return navigatorRef.resetRoot(state)
  // What belongs to the person opens above the screen they are on, and leads back to it.
  const area = findPersonalArea(state)
  const screen = area?.state?.routes.at(-1)
  if (area && screen && isWithinReach(area.name)) {
    return go(area.name, {params: {...screen.params}, screen: screen.name})
  }
  openExactly(state)
}

/** What a link opens above the first screen of a stack. */
const screenAboveFirst = ({routes: [{name, state}]}: ScreenState) => {
  const stack = name === 'Home' ? state?.routes.at(-1)?.state : state
  return stack?.routes.slice(1).at(-1)
}

const isOpenScreen = ({name, params = {}}: {name: string; params?: object}) => {
  const open = navigatorRef.getCurrentRoute()
  const openParams: ScreenParams = {...open?.params}
  return (
    open?.name === name && Object.entries(params).every(([id, value]) => openParams[id] === value)
  )
}

/** Opens a screen of a group that was not the active one. */
const openOtherGroup = (state: ScreenState) => {
  if (!canNavigate()) return
  closeDrawer()
  navigatorRef.resetRoot(homeOfOtherGroup(state, navigatorRef.getRootState()))
}

const openArea = () => {
  const {index = 0, routes = []} = (canNavigate() && navigatorRef.getRootState()) || {}
  return routes[index]
}

const isAtHome = () => openArea()?.name === 'Home'

/** Home waits for its group, or a gate stands in it: there are no tabs. */
const isAtEmptyHome = () => isAtHome() && !openArea()?.state

/**
 * Opens what somebody pressed: going back leads to where they pressed it, such as their inbox. At home,
 * what is open of the last group would show and change another one.
 */
const openAbove = (state: ScreenState, isOtherGroup = false): void => {
  if (!canNavigate()) return
  closeDrawer()
  const screen = screenAboveFirst(state)
  const isInReach = screen && !screen.state && isWithinReach(screen.name)
  if (isOtherGroup && (isAtHome() || !isInReach)) return openOtherGroup(state)
  if (!screen || isPersonalArea(screen)) return openState(state)
  if (isOpenScreen(screen)) return
  if (isInReach) return push(screen.name, {...screen.params})
  const open = navigatorRef.getRootState()
  if (state.routes[0].name !== 'Home' || !hasPersonalArea(open)) return openState(state)
  navigatorRef.resetRoot(insideOpenHome(homeOfOtherGroup(state, open), open))
}

/** Opens the first screen of a tab of the open group. */
const openTab = (name: StackName) => {
  if (!canNavigate()) return
  const screen = StackRoots[name]
  const tab = findNavigatorWith(name)?.routes.find(route => route.name === name)
  const isAtFirst = tab && (tab.state?.routes.at(-1)?.name ?? screen) === screen
  // Parameters would have all screens on the way drawn again, once for each navigator.
  if (isAtFirst) dispatch(CommonActions.navigate(name))
  else go(name, {screen})
}

/** Opens a screen in the very place that the state names, wherever the person is. */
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

/** Moves the screens. What is asked for while there are none is dropped. */
export const RootNavigation = {
  goBack: () => leave(CommonActions.goBack()),
  /** Leaves the last screens in one move. */
  goBackOver: (screens: number) => leave(StackActions.pop(screens)),
  isAtEmptyHome,
  isAtHome,
  isWithinReach: (name: string) => canNavigate() && isWithinReach(name),
  navigate,
  navigateToDirectChat,
  findElsewhereBy: (find: FindElsewhere) => {
    findElsewhere = find
  },
  navigateToUserProfile: (params: ParamsOf<'ProfileDetail'>) =>
    navigate('ProfileDetail', params, {push: true}),
  /** The first screen of a tab in the home of a group that was not the active one. */
  openOtherGroupAt: (name: StackName) =>
    openOtherGroup({routes: [{name: 'Home', state: {routes: [{name}]}}]}),
  openAbove,
  openExactly,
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
