import {Platform} from 'react-native'
import type {ZorviConfig} from '@/config/ZorviConfig'
import {paymentSdk} from '@/features/payments/card/paymentLibrary'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {UserInitiatedSignOutAction} from '@/model/auth/authActions'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectActiveUserCommunityIds,
  selectActiveUserCreationTimestamp,
  selectUserSettingsFetched,
  type UserSettingsRootState,
} from '@/model/auth/settings/userSettingsSelectors'
import {resolveDynamicLink} from '@/model/data/shortLinks/resolveDynamicLink'
import {ActiveEventChanged} from '@/model/events/eventsActions'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {onReturnToApp} from '@/model/device/onReturnToApp'
import {hasSystemWindow} from '@/model/device/systemWindows'
import {hasTestTools} from '@/model/navigation/hasTestTools'
import {type LinkOptions, onAppLink} from '@/model/navigation/links/appLinks'
import {normalizeDeepLink} from '@/model/navigation/links/deepLinks'
import {isUniversalLink, pathOfLink} from '@/model/navigation/links/ownLinks'
import {readPath} from '@/model/navigation/links/pathSegments'
import {
  NavigationActions,
  SetLastDeepLink,
  SetNextRestartDeepLink,
} from '@/model/navigation/navigationActions'
import {
  type AppNavigationRootState,
  selectAppHasRunBefore,
  selectNextRestartDeepLink,
} from '@/model/navigation/navigationSelectors'
import {navigatorRef, RootNavigation} from '@/model/navigation/RootNavigation'
import type {ScreenState} from '@/model/navigation/routeState'
import {onMovedToBackground} from '@/model/store/onMovedToBackground'
import type {AppStore} from '@/model/store/store'
import {activeGate} from '../memberGates'
import {openAbovePage} from './addressBar'
import {findKeptScreens, keepScreens} from './keptScreens'
import {groupOfPath, openPath} from './openPath'
import {pathOfOpenScreen} from './pathOfOpenScreen'
import {isPersonalPath, stateOfScreen} from './screenState'
import {onSettingsArrived, settingsArrived} from './settingsArrived'
import {
  hasCopiedLink,
  onSystemLink,
  readCopiedText,
  readInstallLink,
  readLaunchLink,
  readReferer,
} from './systemLinks'
import {signInByTestLink} from './testLinks'

export type LinkRootState = AppNavigationRootState &
  AuthRootState &
  Pick<CommunitiesRootState, 'communities'> &
  UserSettingsRootState

type LinkDriverSetUp = {
  config: ZorviConfig
  /** What opened the app's window, where its shell tells it; empty when nothing did. */
  linkOfWindow?: string
  logger: LoggingService
  store: Pick<AppStore<LinkRootState>, 'dispatch' | 'getState' | 'subscribe'>
}

/** Milliseconds that a link may keep the person waiting. */
const patience = 3000

/** The answer, or nothing when it takes too long. */
const inTime = <Answer>(answer: Promise<Answer>) =>
  new Promise<Answer | undefined>(resolve => {
    const timer = setTimeout(() => resolve(undefined), patience)
    void answer.then(value => {
      clearTimeout(timer)
      resolve(value)
    })
  })

const isPaymentReturn = (link: string) => /^[\w.-]+:\/\/\/?stripe-redirect(?![\w-])/.test(link)

/** An iPhone may have to show a page before it sends a code; what comes back is the client's alone. */
const isSignInReturn = (link: string) => /^[\w.-]+:\/\/firebaseauth\//i.test(link)

const legacyScheme = 'com.thedanvik.danvik:'

/** Brings every link, from wherever it comes, to the screen that it names. One for the whole run. */
export class LinkDriver {
  private readonly setUp: LinkDriverSetUp
  /** Waits for the person who is about to sign in; undefined until it has been asked for. */
  private launchLink: string | undefined
  /** Waits at home until the person's groups are known. */
  private waitingLink = ''
  /** Opens what came before the first screen was there: a pressed notification may be quicker. */
  private openEarlyLink: (() => void) | undefined
  private isFirstTree = true

  constructor(setUp: LinkDriverSetUp) {
    this.setUp = setUp
  }

  /** The screens that a new tree starts with. */
  async start(): Promise<ScreenState> {
    const link = (this.launchLink ??= await this.findLaunchLinkSoon())
    const isGroupKnown = await inTime(this.learnGroupOf(link))
    if (!isGroupKnown && this.isNewToDevice()) {
      // Home waits as well, and has a way out.
      this.waitingLink = link
      return stateOfScreen(['Home'])
    }
    const state = link ? this.openLink(link) : this.findKeptScreens()
    return state ?? stateOfScreen([this.isSignedIn() ? 'Home' : 'SignedOutStack'])
  }

  /** What is open, for the next window on this script. */
  keepScreens(screens: ScreenState) {
    keepScreens(selectActiveUserId(this.setUp.store.getState()), screens)
  }

  /** Whoever comes next has nothing to do with the link that brought the last person. */
  forgetLaunchLink() {
    this.launchLink = ''
    this.waitingLink = ''
    this.openEarlyLink = undefined
    this.isFirstTree = false
  }

  /**
   * For when the first screen is there. Whoever has gone on from home meanwhile stays where they are.
   * The link opens before home turns to their last group: nobody has been there.
   */
  showWaitingLink() {
    const {store} = this.setUp
    const link = this.waitingLink
    const userId = selectActiveUserId(store.getState())
    this.waitingLink = ''
    this.openEarlyLink?.()
    this.openEarlyLink = undefined
    if (!link) return
    onSettingsArrived(store, () => {
      const isSamePerson = selectActiveUserId(store.getState()) === userId
      if (isSamePerson && RootNavigation.isAtHome()) this.showKnownLink(link)
    })
  }

  /** Follows the links that arrive while the app runs. */
  listen() {
    const handle = (link: string, options?: LinkOptions) => void this.handleLiveLink(link, options)
    const stops = [onAppLink(handle), onSystemLink(handle), this.followAbsences()]
    return () => stops.forEach(stop => stop())
  }

  /** Phones may end the app behind a camera or a bank's page: whoever comes back goes on from where they were. */
  private followAbsences() {
    const {store} = this.setUp
    let isMarked = false
    const mark = (link: string) => {
      isMarked = link !== ''
      store.dispatch(SetNextRestartDeepLink(link))
    }
    const stops = [
      onMovedToBackground(() => {
        if (hasSystemWindow()) mark(pathOfOpenScreen(store.getState()))
      }),
      onReturnToApp(() => {
        if (isMarked) mark('')
      }),
    ]
    return () => stops.forEach(stop => stop())
  }

  /**
   * Answers the screens of a path and does what else the path asks for. Call it once for each link
   * that is opened.
   */
  openPath(path: string): ScreenState | undefined {
    const {config, logger, store} = this.setUp
    const isSignedIn = this.isSignedIn()
    const opened = openPath(
      path,
      {
        communityIds: selectActiveUserCommunityIds(store.getState()),
        hasDeveloperPages: config.DEVELOPER_SETTINGS && hasTestTools(),
        isSignedIn,
        isTest: hasTestTools(),
      },
      logger,
    )
    switch (opened.type) {
      case 'screen':
        if (opened.communityId) store.dispatch(ActiveCommunityChanged(opened.communityId))
        if (opened.eventId) store.dispatch(ActiveEventChanged(opened.eventId))
        return opened.state
      case 'signOut':
        store.dispatch(UserInitiatedSignOutAction())
        return undefined
      case 'testSignIn':
        void signInByTestLink(opened.query, store)
        return undefined
      default:
        return undefined
    }
  }

  private findKeptScreens() {
    return this.isFirstTree
      ? findKeptScreens(selectActiveUserId(this.setUp.store.getState()))
      : undefined
  }

  private isSignedIn() {
    return selectActiveUserId(this.setUp.store.getState()) !== ''
  }

  /** Nothing is known here of the person's groups: members would be taken for guests. */
  private isNewToDevice() {
    const state = this.setUp.store.getState()
    return this.isSignedIn() && selectActiveUserCreationTimestamp(state) === 0
  }

  private openLink(link: string) {
    const isVisitor = !this.isSignedIn()
    const path = pathOfLink(link, this.setUp.config)
    const state = path === undefined ? undefined : this.openPath(path)
    this.launchLink = state && isVisitor ? link : ''
    return state
  }

  private async handleLiveLink(link: string, options?: LinkOptions) {
    if (isSignInReturn(link)) return
    if (isPaymentReturn(link)) {
      await paymentSdk().handleLink(link)
      return
    }
    await this.showLink(await this.resolve(link, 'linkingUrlEvent'), options)
  }

  /**
   * Whether a group is the person's own, and whether they have any, may be known only once the settings
   * are here. Answers whether the same person still waits for the link then.
   */
  private async learnGroupOf(link: string) {
    const {config, store} = this.setUp
    const state = store.getState()
    const path = pathOfLink(link, config)
    if (path === undefined || !this.isSignedIn() || selectUserSettingsFetched(state)) return true
    const communityId = groupOfPath(path)
    const isPlaceKnown = communityId
      ? selectActiveUserCommunityIds(state).includes(communityId)
      : !this.isNewToDevice() || !isPersonalPath(readPath(path))
    if (isPlaceKnown) return true
    await settingsArrived(store)
    return selectActiveUserId(store.getState()) === selectActiveUserId(state)
  }

  private async showLink(link: string, options?: LinkOptions) {
    const learning = this.learnGroupOf(link)
    const isWanted = await (this.isNewToDevice() ? learning : inTime(learning))
    if (isWanted !== false) this.showKnownLink(link, options)
  }

  private showKnownLink(link: string, options: LinkOptions = {}) {
    if (!navigatorRef.isReady()) {
      this.openEarlyLink = () => this.showKnownLink(link, options)
      return
    }
    const {above = false, replace = false} = options
    const {store} = this.setUp
    const lastGroup = selectActiveCommunityId(store.getState())
    const state = this.openLink(link)
    if (!state) return
    // Tabs that are still to come would open the screen, but not tell the address bar of it.
    const isHomeWaiting = RootNavigation.isAtHomeWithoutTabs() && !activeGate.current
    if (replace || isHomeWaiting) return RootNavigation.reset(state)
    const isOtherGroup = lastGroup !== selectActiveCommunityId(store.getState())
    if (above) openAbovePage(() => RootNavigation.openAbove(state, isOtherGroup))
    else if (isOtherGroup) RootNavigation.openOtherGroup(state)
    else RootNavigation.openState(state)
  }

  /** A short link needs the network, and a copied one the person's consent; the app doesn't wait. */
  private async findLaunchLinkSoon() {
    const found = this.findLaunchLink()
    const link = await inTime(found)
    if (link === undefined) void found.then(lateLink => this.showLink(lateLink))
    return link ?? ''
  }

  /** Kept for this one start, whatever opens it: later it would lead back to a place long left. */
  private takeRestartLink() {
    const {store} = this.setUp
    const link = selectNextRestartDeepLink(store.getState())
    if (link) store.dispatch(SetNextRestartDeepLink(''))
    return link
  }

  private async findLaunchLink() {
    const {config, logger, store} = this.setUp
    const restartLink = this.takeRestartLink()
    if (!selectAppHasRunBefore(store.getState())) {
      const copied = await this.readCopiedLink()
      if (isUniversalLink(copied, config)) return this.resolve(copied, 'clipboard')
      const installed = await this.readInstallLink()
      if (isUniversalLink(installed, config)) {
        return this.resolve(installed, 'dynamicLinksInitialLink')
      }
    }
    try {
      const link = await readLaunchLink(this.setUp.linkOfWindow)
      // Whoever has asked for it is gone: what counts is where the person was.
      const isReturn = !!link && (isPaymentReturn(link) || isSignInReturn(link))
      if (link && !isReturn) return await this.resolve(link, 'linkingInitialUrl', readReferer())
    } catch (error) {
      logger.logError(error, 'failed to read the link that launched the app')
    }
    return this.resolve(restartLink, 'nextRestartDeepLink')
  }

  /** People who install the app from a shared link often bring the link along as a copy. */
  private async readCopiedLink() {
    const {logger} = this.setUp
    try {
      if (!(await hasCopiedLink())) return ''
      logger.logEvent(AnalyticsEvent.Clipboard_GetString, {context: 'firstRun'})
      const text = await readCopiedText()
      if (Platform.OS === 'ios') logger.logEvent(AnalyticsEvent.Clipboard_Result)
      return text
    } catch (error) {
      logger.logError(error, 'failed to read the clipboard')
      return ''
    }
  }

  private async readInstallLink() {
    try {
      return await readInstallLink()
    } catch (error) {
      this.setUp.logger.logError(error, 'failed to read the link that led to the store')
      return ''
    }
  }

  /** Notes that a link was opened, and finds the link behind a short one. */
  private async resolve(link: string, context: string, referer?: string) {
    if (!link) return ''
    const {config, logger, store} = this.setUp
    const location = normalizeDeepLink(link)
    store.dispatch(SetLastDeepLink(location))
    store.dispatch(NavigationActions.LocationChanged({location, referer}))
    logger.logEvent(AnalyticsEvent.DEEP_LINK_OPENED, {context, deepLink: location})
    try {
      const {host, protocol, searchParams} = new URL(location)
      const isShort = config.FIREBASE_DYNAMIC_LINK_HOST_NAMES.includes(host.toLowerCase())
      const resolvedUrl =
        (protocol.toLowerCase() === legacyScheme && searchParams.get('deep_link_id')) ||
        (isShort && (await resolveDynamicLink(location)))
      if (!resolvedUrl) return location
      logger.logEvent(AnalyticsEvent.DEEP_LINK_RESOLVED, {context, deepLink: location, resolvedUrl})
      return resolvedUrl
    } catch (error) {
      logger.logEvent(AnalyticsEvent.DEEP_LINK_ERROR, {context, deepLink: location})
      logger.logError(error, 'error while resolving deep link')
      return location
    }
  }
}
