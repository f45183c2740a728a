import {onlineManager} from '@tanstack/react-query'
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
import {waitForPendingChanges} from '@/model/data/calls/lostResponses'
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
import {changeWithNextNavigation, navigateWith} from '@/model/navigation/navigateWith'
import {navigatorRef, RootNavigation} from '@/model/navigation/RootNavigation'
import type {ScreenState} from '@/model/navigation/routeState'
import {onMovedToBackground} from '@/model/store/onMovedToBackground'
import type {AppStore} from '@/model/store/store'
import {hasUnsavedForm} from '@/ui/forms/unsavedForms'
import {activeGate} from '../memberGates'
import {openWithHistoryEntry} from './addressBar'
import {getPreservedScreens, preserveScreens} from './preservedScreens'
import {groupOfPath, openPath} from './openPath'
import {pathOfOpenScreen} from './pathOfOpenScreen'
import {isPersonalPath, stateOfScreen} from './screenState'
import {onSettingsLoaded, waitForSettings} from './waitForSettings'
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
  /** The link that opened the app's window, if native code reports it; empty if there is none. */
  linkOfWindow?: string
  logger: LoggingService
  store: Pick<AppStore<LinkRootState>, 'dispatch' | 'getState' | 'subscribe'>
}

/** How long a link may delay the screens, in ms. */
const linkTimeout = 3000

/** Resolves to undefined if the promise takes too long. */
const withinTimeout = <Result>(promise: Promise<Result>) =>
  new Promise<Result | undefined>(resolve => {
    const timer = setTimeout(() => resolve(undefined), linkTimeout)
    void promise.then(value => {
      clearTimeout(timer)
      resolve(value)
    })
  })

/** The payment sheet returns to "stripe-redirect". Outside of the sheet, Stripe's SDK returns to "safepay". */
const isPaymentReturn = (link: string) =>
  /^[\w.-]+:\/\/\/?(safepay|stripe-redirect)(?![\w-])/.test(link)

/**
 * On iOS, Firebase Auth may have to show a page before it sends a code. It handles the page's
 * return link itself.
 */
const isSignInReturn = (link: string) => /^[\w.-]+:\/\/firebaseauth\//i.test(link)

const legacyScheme = 'com.thedanvik.danvik:'

/** Opens all links, wherever they come from. There is one instance for the app's lifetime. */
export class LinkDriver {
  private readonly setUp: LinkDriverSetUp
  /** Kept until the user signs in; undefined until it has been read. */
  private launchLink: string | undefined
  /** Stored before the system closed the app. Not stored again, as users may have dismissed its screen. */
  private restartLink = ''
  /** Opened from Home once the user's groups are loaded. */
  private pendingLink = ''
  /**
   * Opens a link that arrived before the first screen was ready, such as that of a pressed
   * notification.
   */
  private openLinkOnceReady: (() => void) | undefined
  private isFirstTree = true

  constructor(setUp: LinkDriverSetUp) {
    this.setUp = setUp
  }

  /** The initial state of a new navigation tree. */
  async start(): Promise<ScreenState> {
    const link = (this.launchLink ??= await this.findLaunchLinkInTime())
    const isGroupKnown = await withinTimeout(this.waitForGroupOf(link))
    if (!isGroupKnown && this.isNewToDevice()) {
      // Home waits for the groups too, but lets the user navigate elsewhere.
      this.pendingLink = link
      return stateOfScreen(['Home'])
    }
    const opened = link ? this.openLink(link) : undefined
    opened?.activate()
    const state = link ? opened?.state : this.findPreservedScreens()
    return state ?? stateOfScreen([this.isSignedIn() ? 'Home' : 'SignedOutStack'])
  }

  /** Stores the open screens for the app's next window. */
  preserveScreens(screens: ScreenState) {
    preserveScreens(selectActiveUserId(this.setUp.store.getState()), screens)
  }

  /** The previous user's link must not open for the next one. */
  discardLaunchLink() {
    this.launchLink = ''
    this.pendingLink = ''
    this.openLinkOnceReady = undefined
    this.isFirstTree = false
  }

  /**
   * Call it when the first screen is ready. Opens the pending link once the settings are loaded, if
   * the user is still at Home. The link opens before Home activates the user's last group.
   */
  openPendingLink() {
    const {store} = this.setUp
    const link = this.pendingLink
    const userId = selectActiveUserId(store.getState())
    this.pendingLink = ''
    this.openLinkOnceReady?.()
    this.openLinkOnceReady = undefined
    if (!link) return
    onSettingsLoaded(store, () => {
      const isSameUser = selectActiveUserId(store.getState()) === userId
      if (isSameUser && RootNavigation.isAtHome()) this.openResolvedLink(link)
    })
  }

  /** Opens links that arrive while the app runs. */
  listen() {
    const handle = (link: string, options?: LinkOptions) => void this.handleLiveLink(link, options)
    const stops = [
      onAppLink(handle),
      // A link from another app may replace the open screen, but not a form with unsaved changes.
      onSystemLink(link => handle(link, {above: hasUnsavedForm()})),
      this.storeLinkInBackground(),
    ]
    return () => stops.forEach(stop => stop())
  }

  /**
   * Phones may end the app while a camera or a bank's page is open, or while a new user looks up the code
   * that was sent to them. The current screen's link is stored meanwhile, so that the next start continues
   * there.
   */
  private storeLinkInBackground() {
    const {store} = this.setUp
    let isLinkStored = false
    const storeLink = (link: string) => {
      isLinkStored = link !== ''
      store.dispatch(SetNextRestartDeepLink(link))
    }
    const stops = [
      onMovedToBackground(() => {
        if (hasSystemWindow()) storeLink(pathOfOpenScreen(store.getState()))
        else if (!this.isSignedIn() && this.launchLink && this.launchLink !== this.restartLink) {
          storeLink(this.launchLink)
        }
      }),
      onReturnToApp(() => {
        if (isLinkStored) storeLink('')
      }),
    ]
    return () => stops.forEach(stop => stop())
  }

  /** Returns the screens of a URL that the browser's buttons lead to. React Navigation opens them. */
  openAddress(path: string): ScreenState | undefined {
    const opened = this.openPath(path)
    if (opened) changeWithNextNavigation(opened.activate)
    return opened?.state
  }

  /**
   * Returns the screens of a path, and performs its side effects, such as signing out. Call it once
   * per opened link, and `activate` with the navigation to the screens.
   */
  private openPath(path: string) {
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
        return {
          ...opened,
          activate: () => {
            if (opened.communityId) store.dispatch(ActiveCommunityChanged(opened.communityId))
            if (opened.eventId) store.dispatch(ActiveEventChanged(opened.eventId))
          },
        }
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

  private findPreservedScreens() {
    return this.isFirstTree
      ? getPreservedScreens(selectActiveUserId(this.setUp.store.getState()))
      : undefined
  }

  private isSignedIn() {
    return selectActiveUserId(this.setUp.store.getState()) !== ''
  }

  /** Without cached settings, members would be treated as guests. */
  private isNewToDevice() {
    const state = this.setUp.store.getState()
    return this.isSignedIn() && selectActiveUserCreationTimestamp(state) === 0
  }

  private openLink(link: string) {
    const isVisitor = !this.isSignedIn()
    const path = pathOfLink(link, this.setUp.config)
    const opened = path === undefined ? undefined : this.openPath(path)
    this.launchLink = opened && isVisitor ? link : ''
    return opened
  }

  private async handleLiveLink(link: string, options?: LinkOptions) {
    if (isSignInReturn(link)) return
    if (isPaymentReturn(link)) {
      await paymentSdk().handleLink(link)
      return
    }
    await this.openLinkOnceGroupKnown(await this.resolve(link, 'linkingUrlEvent'), options)
  }

  /**
   * Waits until it is known whether the user belongs to the link's group, or has any group.
   * Resolves to false if another user signs in meanwhile.
   */
  private async waitForGroupOf(link: string) {
    const {config, store} = this.setUp
    const state = store.getState()
    const path = pathOfLink(link, config)
    if (path === undefined || !this.isSignedIn()) return true
    const hasSettings = selectUserSettingsFetched(state)
    const communityId = groupOfPath(path)
    const isTargetKnown = communityId
      ? selectActiveUserCommunityIds(state).includes(communityId)
      : hasSettings || !this.isNewToDevice() || !isPersonalPath(readPath(path))
    if (isTargetKnown) return true
    if (!hasSettings) await waitForSettings(store)
    // The group may have admitted the user while the phone had suspended the app.
    else if (onlineManager.isOnline()) await waitForPendingChanges().catch(() => undefined)
    return selectActiveUserId(store.getState()) === selectActiveUserId(state)
  }

  private async openLinkOnceGroupKnown(link: string, options?: LinkOptions) {
    const groupKnown = this.waitForGroupOf(link)
    const isWanted = await (this.isNewToDevice() ? groupKnown : withinTimeout(groupKnown))
    if (isWanted !== false) this.openResolvedLink(link, options)
  }

  private openResolvedLink(link: string, options: LinkOptions = {}) {
    if (!navigatorRef.isReady()) {
      this.openLinkOnceReady = () => this.openResolvedLink(link, options)
      return
    }
    const {above = false, onOpen, replace = false} = options
    const opened = this.openLink(link)
    if (!opened) return
    const {activate, communityId, state} = opened
    const activeId = selectActiveCommunityId(this.setUp.store.getState())
    const isOtherGroup = !!communityId && communityId !== activeId
    // If the tabs haven't loaded, they would open the screen later, but not update the address bar.
    const isHomeLoading = RootNavigation.isAtHomeWithoutTabs() && !activeGate.current
    const open = () =>
      RootNavigation.open(state, {above, isOtherGroup, replace: replace || isHomeLoading})
    navigateWith(onOpen ?? activate, () => (above ? openWithHistoryEntry(open) : open()))
  }

  /**
   * Resolving a short link needs the network, and reading a copied one the user's consent. The app
   * doesn't wait for them long; a late link opens when it arrives.
   */
  private async findLaunchLinkInTime() {
    const found = this.findLaunchLink()
    const link = await withinTimeout(found)
    if (link === undefined) void found.then(lateLink => this.openLinkOnceGroupKnown(lateLink))
    return link ?? ''
  }

  /** Clears the link when it is read, because it is only meant for this start. */
  private takeRestartLink() {
    const {store} = this.setUp
    const link = selectNextRestartDeepLink(store.getState())
    if (link) store.dispatch(SetNextRestartDeepLink(''))
    this.restartLink = link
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
      // The app was ended while it waited for this return link, so it continues at the stored
      // screen.
      const isReturn = !!link && (isPaymentReturn(link) || isSignInReturn(link))
      if (link && !isReturn) return await this.resolve(link, 'linkingInitialUrl', readReferer())
    } catch (error) {
      logger.logError(error, 'failed to read the link that launched the app')
    }
    return this.resolve(restartLink, 'nextRestartDeepLink')
  }

  /** Users who install the app from a shared link have often copied that link. */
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

  /** Logs an opened link, and resolves short links. */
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
