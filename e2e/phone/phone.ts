/**
 * Runs the script that phones load. The other files in this folder fake its native modules, based on what the
 * installed libraries declare. Uses the local back end.
 */
import {readFileSync} from 'node:fs'
import {setTimeout as wait} from 'node:timers/promises'
import {fakeAnimations} from './animations.ts'
import {fakeDevice} from './device.ts'
import {type BackEndPorts, createBackEnd} from './backEnd.ts'
import type {Platform} from './declarations/libraries.ts'
import {readDeclarations} from './declarations/readDeclarations.ts'
import {simulateFormats} from './hermes.ts'
import {fakeExpo} from './expoModules.ts'
import {type Answers, buildTurboModule} from './turboModules.ts'
import {fakeNotifications} from './notifications.ts'
import {fakePayments, type Wallet} from './payments.ts'
import {openRealm} from './realm.ts'
import {createTimers} from './timers.ts'
import {until} from './until.ts'
import type {Screen} from './layout.ts'
import type {View} from './View.ts'
import {createRenderer} from './renderer.ts'
import {installAnimations} from './reanimated.ts'

type PhoneOptions = {
  isDark?: boolean
  language?: 'en' | 'ja'
  /** The phone's storage. Pass it to the next phone to restart the app. */
  files?: Files
  /** Whether an over-the-air update is available. */
  hasUpdate?: boolean
  /** The system has started the app in the background for a push message, without a screen. */
  isClosed?: boolean
  /** The link that opened the app. */
  openedWith?: string
  /** Id of the notification that opened the app. */
  openedBy?: string
  platform?: Platform
  ports: BackEndPorts
  /** The screen's size, and the system bars that overlay it. */
  screen?: Partial<Pick<Screen, 'fontScale' | 'insets' | 'size'>>
  script: string
}

/** The states reported by the system. Android has no "inactive". */
type AppState = 'active' | 'background' | 'inactive'

/** Data that persists when the app is closed. */
export type Files = Map<string, Map<string, unknown>>

/** In ms: enough for the next frame. */
const frameDelay = 50
/** In ms: the app treats faster presses as a double tap. */
const minPressInterval = 1000
/** In ms: the app ignores presses on controls that have just appeared. */
const newControlDelay = 510
/** In ms: time between the app's first render and becoming active. */
const activationDelay = 50
/** In ms: how long after the user left the app the phone sleeps, and the database connection is lost. */
const sleepDelay = 60_000
const levels = ['debug', 'log', 'warn', 'error']
const defaultScreen = {
  insets: {bottom: 24, left: 0, right: 0, top: 36},
  size: {height: 844, width: 390},
}
/** 1080 × 2400 pixels, like many Android phones. The width in points isn't an integer. */
const defaultAndroidScreen = {...defaultScreen, size: {height: 2400 / 2.625, width: 1080 / 2.625}}

/** Whether the control can be pressed: it isn't disabled or busy. */
const isReady = ({props: {accessibilityState}}: View) =>
  !accessibilityState?.busy && !accessibilityState?.disabled

let phones = 0

/** Sets a Giphy key, which the build doesn't have, and the address of the local back end. */
const withGiphyKey = (script: string, port: number) =>
  script
    .replace(/GIPHY_API_KEY:\w+\(void 0\)/, "GIPHY_API_KEY:'sample'")
    .replace("'https://api.giphy.com'", `'http://localhost:${port}'`)

export const startPhone = ({
  files = new Map(),
  hasUpdate = false,
  isClosed = false,
  isDark,
  language,
  openedBy,
  openedWith,
  platform = 'android',
  ports,
  screen: given,
  script,
}: PhoneOptions) => {
  const isAndroid = platform === 'android'
  const realm = openRealm()
  const {global} = realm
  const declared = readDeclarations(platform)
  /** Errors that would show a red screen or crash the app on a phone. */
  const failures: string[] = []

  const callable = new Map<string, () => any>()
  const call = (module: string, method: string, ...args: unknown[]) =>
    callable
      .get(module)?.()
      [method](...args.map(realm.toRealm))
  const emit = (event: string, body: unknown = null) =>
    setTimeout(guard(() => call('RCTDeviceEventEmitter', 'emit', event, body)))
  const report = (error: unknown) => global.ErrorUtils.reportFatalError(error)
  let isClosedNow = false
  let lastPress = 0
  const guard = (run: () => void) => () => {
    if (isClosedNow) return
    try {
      run()
    } catch (error) {
      report(error)
    }
  }

  /** On iOS, the app only becomes active after it has started to render. */
  let appState: AppState = isAndroid && !isClosed ? 'active' : 'background'
  const tasks = new Set<number>()
  /**
   * Android stops JavaScript timers while the app is paused and no headless task runs (JavaTimerManager.kt).
   */
  const time = createTimers(
    realm,
    guard,
    () => isAndroid && appState !== 'active' && tasks.size === 0,
  )
  /** When the user left the app, by the script's clock. */
  let leftAt = Infinity
  const moveTo = (state: AppState) => {
    if (!isAndroid && appState === 'active' && state === 'background') moveTo('inactive')
    appState = state
    const now = Date.now() + time.clock.ahead
    if (state === 'active' && now - leftAt > sleepDelay) backEnd.wakeUp()
    leftAt = state === 'background' ? now : Infinity
    emit('appStateDidChange', {app_state: state})
    setTimeout(time.runDueTimers)
  }

  const account = files.get('account') ?? new Map([['name', `phone ${phones++}`]])
  files.set('account', account)
  /** The token for push messages. */
  const token = `${platform} ${String(account.get('name'))}`
  let lastTask = 0
  const notifications = fakeNotifications({
    emit,
    files,
    isActive: () => appState === 'active',
    openedBy,
    platform,
    token,
    startTask: (name, data) => {
      const id = ++lastTask
      const start = guard(() => call('AppRegistry', 'startHeadlessTask', id, name, data))
      tasks.add(id)
      setTimeout(start)
      setTimeout(time.runDueTimers)
    },
  })
  const screen: Screen = {...(isAndroid ? defaultAndroidScreen : defaultScreen), platform, ...given}
  const {size} = screen
  const wallet: Wallet = {
    agrees: true,
    closes: false,
    hasSavedCard: false,
    number: '4242424242424242',
  }
  const renderer = createRenderer(realm, screen, report)
  let isOnline = true
  const getConnection = () => ({
    isConnected: isOnline,
    isInternetReachable: isOnline,
    type: isOnline ? 'wifi' : 'none',
  })
  const native = {
    failures,
    functionsPort: ports.functions,
    isOnline: () => isOnline,
    platform,
    realm,
  }
  const backEnd = createBackEnd(
    (event, body) => emit(`rnfb_${event}`, body),
    ports,
    String(account.get('name')),
    platform,
    () => isAndroid && appState !== 'active',
  )
  type Ask = () => unknown
  const wrap = (module: string, method: string, around: (ask: Ask) => unknown) => {
    const answer: any = answers[module]?.[method]
    if (!answer || !answers[module]) return
    answers[module][method] = (...args: unknown[]) =>
      around(() => (typeof answer === 'function' ? answer(...args) : answer))
  }
  /** Resolves when the user leaves the system window. */
  const visit = {end: Promise.resolve()}
  /**
   * Opens a system window for the duration of the call. If it can't open, the promise never settles.
   * `reportsEarly`: iOS reports the result when the window starts to close.
   */
  const runInWindow = (module: string, method: string, {reportsEarly = false} = {}) =>
    wrap(module, method, async ask => {
      const closeWindow = renderer.windows.openSystemWindow(method)
      if (!closeWindow) return new Promise(() => undefined)
      await visit.end
      try {
        return await ask()
      } finally {
        closeWindow(reportsEarly)
      }
    })
  /**
   * How long the user stays in another activity, by the script's clock, and whether the app is killed in the
   * meantime.
   */
  const stay = {isForever: false, time: 0}
  /**
   * On Android, these methods open another activity: the app is paused, and gets the result before it
   * resumes.
   */
  const runInActivity = (module: string, method: string, {keepsTimers = false} = {}) => {
    if (!isAndroid) return
    wrap(module, method, async ask => {
      const id = ++lastTask
      if (keepsTimers) tasks.add(id)
      moveTo('background')
      if (stay.isForever) {
        void ask()
        return new Promise(() => undefined)
      }
      try {
        return await ask()
      } finally {
        await wait(frameDelay)
        time.clock.ahead += stay.time
        tasks.delete(id)
        setTimeout(() => moveTo('active'))
      }
    })
  }
  /** When Android's back button has closed the app. */
  const leavings: number[] = []
  /** When the app has restarted its script, which ends this phone. */
  const restarts: number[] = []
  /** When the app has downloaded an update. */
  const downloads: number[] = []
  const update = {isAvailable: true, isNew: true, manifestString: JSON.stringify({id: 'newer'})}
  const picked = {time: 0}
  const pick = (action: string) => ({
    open: async () =>
      picked.time ? {action, timestamp: picked.time, utcOffset: 0} : {action: 'dismissedAction'},
  })
  /** URLs that were opened in other apps. */
  const opened: string[] = []
  const answers: Answers = {
    ...fakeDevice({
      fontScale: screen.fontScale,
      declared,
      files,
      isDark,
      language,
      platform,
      realm,
      size,
    }),
    AppState: {
      getConstants: {initialAppState: appState},
      getCurrentAppState: (answer: (state: object) => void) =>
        void setTimeout(guard(() => answer(realm.toRealm({app_state: appState})))),
    },
    ...(hasUpdate && {
      ExpoUpdates: {
        checkForUpdateAsync: async () => update,
        fetchUpdateAsync: async () => {
          downloads.push(Date.now())
          return update
        },
        isEnabled: true,
        reload: async () => {
          restarts.push(Date.now())
          await close()
        },
      },
    }),
    HeadlessJsTaskSupport: {notifyTaskFinished: (id: number) => void tasks.delete(id)},
    RNCNetInfo: {getCurrentState: async () => getConnection()},
    ...backEnd.answers,
    ...installAnimations(realm, renderer),
    ...notifications.answers,
    ...fakeAnimations(emit, realm.toRealm),
    ...fakePayments(emit, ports.functions, wallet, platform),
    RNFBAppModule: {
      ...backEnd.answers.RNFBAppModule,
      eventsAddListener: notifications.addListener,
    },
    KeyboardController: {
      viewPositionInWindow: async (tag: number) => renderer.positionOf(tag),
    },
    RNCDatePicker: pick('dateSetAction'),
    RNCTimePicker: pick('timeSetAction'),
    DeviceEventManager: {invokeDefaultBackPressHandler: () => void leavings.push(Date.now())},
    IntentAndroid: {
      getInitialURL: async () => openedWith ?? null,
      openSettings: async () => moveTo('background'),
      openURL: async (url: string) => void opened.push(url),
    },
    LinkingManager: {
      getInitialURL: async () => openedWith ?? null,
      openSettings: async () => moveTo('background'),
      openURL: async (url: string) => void opened.push(url),
    },
    NativeDOMCxx: renderer.dom,
  }

  // ImagePickerHandler.swift calls back before it dismisses the picker. Stripe's sheet calls back afterwards.
  runInWindow('ExponentImagePicker', 'launchImageLibraryAsync', {reportsEarly: true})
  runInWindow('ExponentImagePicker', 'launchCameraAsync', {reportsEarly: true})
  runInWindow('StripeSdk', 'presentPaymentSheet')
  runInWindow('ExpoAppleAuthentication', 'requestAsync', {reportsEarly: true})
  runInActivity('ExponentImagePicker', 'launchImageLibraryAsync')
  runInActivity('ExponentImagePicker', 'launchCameraAsync')
  runInActivity('StripeSdk', 'presentPaymentSheet', {keepsTimers: true})
  runInActivity('StripeSdk', 'confirmPayment')
  runInActivity('StripeSdk', 'confirmSetupIntent')
  runInActivity('StripeSdk', 'handleNextAction')
  runInActivity('StripeSdk', 'handleNextActionForSetup')

  const built = new Map<string, unknown>()
  const nativeModule = (name: string) => {
    if (!built.has(name)) {
      const module = declared.turboModules.get(name) ?? declared.olderModules.get(name)
      built.set(name, module ? buildTurboModule(module, answers[name], native) : null)
    }
    return built.get(name)
  }

  simulateFormats(realm, platform)
  Object.assign(global, {
    HermesInternal: {
      enablePromiseRejectionTracker: () => undefined,
      getRuntimeProperties: () => realm.toRealm({}),
      hasPromise: () => true,
    },
    RN$Bridgeless: true,
    RN$LegacyInterop_UIManager_getConstants: () => realm.toRealm({}),
    RN$LegacyInterop_UIManager_getConstantsForViewManager: () => null,
    RN$handleException: (error: Error) => {
      failures.push(String(error?.stack ?? error))
      return true
    },
    RN$registerCallableModule: (name: string, factory: () => any) =>
      void callable.set(name, factory),
    TextDecoder,
    TextEncoder,
    atob,
    btoa,
    ...time.functions,
    expo: fakeExpo(declared.expoModules, answers, native),
    global,
    nativeFabricUIManager: realm.guardAll(renderer.manager),
    nativeLoggingHook: (text: string, level: number) => {
      if (process.env.PHONE_LOG) console.log(levels[level], text)
    },
    nativeModuleProxy: new Proxy({}, {get: (_, name) => nativeModule(String(name))}),
    nativePerformanceNow: () => performance.now(),
  })

  realm.run(withGiphyKey(readFileSync(script, 'utf8'), ports.functions), script)
  if (failures.length > 0)
    throw new Error(`The script has failed to start:\n${failures.join('\n')}`)
  // The app replaces the global error handler to show its own error screen.
  const {reportFatalError} = global.ErrorUtils
  global.ErrorUtils.reportFatalError = (error: Error) => {
    failures.push(String(error?.stack ?? error))
    reportFatalError(error)
  }

  let rootTag = 1
  const openScreen = (link?: string) => {
    // On iOS, the initial URL is always the link that started the script.
    if (isAndroid) openedWith = link
    rootTag += 10
    // On iOS with scenes, the app is still in the background at this point (withNativeShell.cjs).
    const initialProps = isAndroid ? {} : {isHeadless: appState === 'background', link: link ?? ''}
    call('AppRegistry', 'runApplication', 'Zorvi', {fabric: true, initialProps, rootTag})
    if (appState !== 'active') setTimeout(() => moveTo('active'), activationDelay)
  }
  if (!isClosed) openScreen(openedWith)

  /** Closes the app, like swiping it away. */
  const close = () => {
    isClosedNow = true
    return backEnd.close()
  }
  /** Waits for an element with this test id, label or text. */
  const see = (wanted: string, fits: (view: View) => boolean = () => true) =>
    until(
      () => `There is no ${wanted} on the screen:\n${renderer.read()}\n${failures.join('\n')}`,
      () => {
        const view = renderer.find(wanted)
        return view && fits(view) ? view : undefined
      },
    )
  return {
    clock: time.clock,
    close,
    /** The system closes the screen, but the script keeps running. */
    closeScreen: () => {
      moveTo('background')
      global.RN$stopSurface(rootTag)
    },
    downloads,
    emit,
    failures,
    files,
    /** Presses Android's back button, which an open modal handles instead of the app. On iOS, swipes back. */
    goBack: () => {
      if (!isAndroid) return renderer.swipeBack()
      const window = renderer.topWindow()
      if (window) renderer.send(window, 'topRequestClose')
      else emit('hardwareBackPress')
    },
    isInBackground: () => appState === 'background',
    moveTo,
    notifications,
    leavings,
    opened,
    /** Opens a new screen in the running script. */
    openScreen,
    openLink: (url: string) => emit('url', {url}),
    /** For example next to a sheet, to close it. */
    pressAt: async (x: number, y: number) => {
      const view = renderer.at(x, y)
      if (view) renderer.press(view)
      await wait(frameDelay)
    },
    press: async (wanted: string) => {
      await see(wanted, isReady)
      await wait(Math.max(newControlDelay, lastPress + minPressInterval - Date.now()))
      renderer.press(await see(wanted, isReady))
      lastPress = Date.now()
      await wait(frameDelay)
    },
    read: renderer.read,
    /** Turns the phone by 90 degrees. */
    rotate: () => {
      const {fontScale, size} = screen
      const turned = {height: size.width, width: size.height}
      renderer.resize(turned)
      // On iOS, RCTDeviceInfo.mm looks for the window before there is one, and isn't notified of its new size.
      if (!isAndroid) return
      const window = {...turned, fontScale, scale: 2.625}
      emit('didUpdateDimensions', realm.toRealm({screen: window, window}))
    },
    /** Turns the network connection on or off. The database listeners reconnect by themselves. */
    setOnline: (online: boolean) => {
      isOnline = online
      backEnd.setOnline(online)
      emit('netInfo.networkStatusDidChange', {details: null, ...getConnection()})
    },
    renderer,
    restarts,
    stay,
    /** The user's choice in Android's date and time pickers. */
    picked,
    token,
    visit,
    wallet,
    answers,
    backEnd,
    realm,
    see,
    turnPage: async (wanted: string) => {
      await see(wanted)
      await wait(newControlDelay)
      renderer.turnPage(await see(wanted))
      await wait(frameDelay)
    },
    type: async (wanted: string, text: string, corrected?: string) => {
      renderer.type(await see(wanted), text, corrected)
      await wait(frameDelay)
    },
  }
}
