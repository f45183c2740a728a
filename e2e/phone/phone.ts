/**
 * A phone for the script that phones get. All that is native there is played by the files beside this
 * one, after what the installed libraries say of their native halves; the back end is the local one.
 */
import {readFileSync} from 'node:fs'
import {setTimeout as wait} from 'node:timers/promises'
import {playAnimations} from './animations.ts'
import {playDevice} from './device.ts'
import {type BackEndPorts, createBackEnd} from './backEnd.ts'
import type {Platform} from './declarations/libraries.ts'
import {readDeclarations} from './declarations/readDeclarations.ts'
import {playFormats} from './engine.ts'
import {openExpo} from './expoModules.ts'
import {type Answers, buildTurboModule} from './turboModules.ts'
import {playNotifications} from './notifications.ts'
import {playPayments, type Wallet} from './payments.ts'
import {openRealm} from './realm.ts'
import {playTime} from './time.ts'
import {until} from './until.ts'
import type {Screen} from './layout.ts'
import type {View} from './View.ts'
import {createRenderer} from './renderer.ts'
import {installAnimations} from './worklets.ts'

type PhoneOptions = {
  isDark?: boolean
  language?: 'en' | 'ja'
  /** Hand it on to start again. */
  files?: Files
  /** The update server has a newer script. */
  hasUpdate?: boolean
  /** Started by the system for a push alone: there is no screen. */
  isClosed?: boolean
  /** The link that was pressed to start the app. */
  openedWith?: string
  /** The id of the notification that was pressed to start the app. */
  openedBy?: string
  platform?: Platform
  ports: BackEndPorts
  /** The window, and the system's bars that lie over it. */
  screen?: Partial<Pick<Screen, 'fontScale' | 'insets' | 'size'>>
  script: string
}

/** As the system tells the app; Android knows no "inactive". */
type AppState = 'active' | 'background' | 'inactive'

/** What the phone keeps when the app is closed. */
export type Files = Map<string, Map<string, unknown>>

/** Nobody is faster than the next picture. */
const moment = 50
/** Two presses in less count as one made twice. */
const betweenPresses = 1000
/** Nobody presses what has just come into being: to the app that is the second half of a double tap. */
const glance = 510
/** What an app takes from its first view to the front. */
const arrival = 50
const levels = ['debug', 'log', 'warn', 'error']
const usual = {
  insets: {bottom: 24, left: 0, right: 0, top: 36},
  size: {height: 844, width: 390},
}
/** 1080 by 2400 pixels, as many Androids have: the width is no whole number there. */
const usualAndroid = {...usual, size: {height: 2400 / 2.625, width: 1080 / 2.625}}

/** A control that still works on something takes no press. */
const isReady = ({props: {accessibilityState}}: View) =>
  !accessibilityState?.busy && !accessibilityState?.disabled

let phones = 0

/** The build has no key for GIFs: with one, their strip asks the local back end. */
const withGifs = (script: string, port: number) =>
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
  /** What would be red on a phone, or end the app there. */
  const failures: string[] = []

  const callable = new Map<string, () => any>()
  const call = (module: string, method: string, ...args: unknown[]) =>
    callable
      .get(module)?.()
      [method](...args.map(realm.enter))
  const emit = (event: string, body: unknown = null) =>
    setTimeout(guard(() => call('RCTDeviceEventEmitter', 'emit', event, body)))
  const report = (error: unknown) => global.ErrorUtils.reportFatalError(error)
  let isOver = false
  let lastPress = 0
  const guard = (run: () => void) => () => {
    if (isOver) return
    try {
      run()
    } catch (error) {
      report(error)
    }
  }

  /** An iPhone's app comes to the front only once it has begun to draw. */
  let appState: AppState = isAndroid && !isClosed ? 'active' : 'background'
  const tasks = new Set<number>()
  /** Android holds the script's timers while the app is paused and does no task (JavaTimerManager.kt). */
  const time = playTime(realm, guard, () => isAndroid && appState !== 'active' && tasks.size === 0)
  const moveTo = (state: AppState) => {
    if (!isAndroid && appState === 'active' && state === 'background') moveTo('inactive')
    appState = state
    emit('appStateDidChange', {app_state: state})
    setTimeout(time.goOn)
  }

  const account = files.get('account') ?? new Map([['name', `phone ${phones++}`]])
  files.set('account', account)
  /** Each phone has its own, also for pushes. */
  const token = `${platform} ${String(account.get('name'))}`
  let lastTask = 0
  const notifications = playNotifications({
    emit,
    files,
    isInFront: () => appState === 'active',
    openedBy,
    platform,
    token,
    startTask: (name, data) => {
      const id = ++lastTask
      const start = guard(() => call('AppRegistry', 'startHeadlessTask', id, name, data))
      tasks.add(id)
      setTimeout(start)
      setTimeout(time.goOn)
    },
  })
  const screen: Screen = {...(isAndroid ? usualAndroid : usual), platform, ...given}
  const {size} = screen
  const wallet: Wallet = {
    agrees: true,
    closes: false,
    hasSavedCard: false,
    number: '4242424242424242',
  }
  const renderer = createRenderer(realm, screen, report)
  let isOnline = true
  const readLine = () => ({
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
  )
  type Ask = () => unknown
  const wrap = (module: string, method: string, around: (ask: Ask) => unknown) => {
    const answer: any = answers[module]?.[method]
    if (!answer || !answers[module]) return
    answers[module][method] = (...args: unknown[]) =>
      around(() => (typeof answer === 'function' ? answer(...args) : answer))
  }
  /** Without its sheet nobody answers. */
  const inSheet = (module: string, method: string) =>
    wrap(module, method, ask =>
      renderer.windows.presentSheet(method) ? ask() : new Promise(() => undefined),
    )
  /** How long the person stays in each of them, by the script's clock; and whether anybody is left to hear what they did. */
  const stay = {isForever: false, time: 0}
  /** On Android it is an activity: the app is paused under it, and hears the answer before it goes on. */
  const inActivity = (module: string, method: string, {keepsTimers = false} = {}) => {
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
        await wait(moment)
        time.clock.ahead += stay.time
        tasks.delete(id)
        setTimeout(() => moveTo('active'))
      }
    })
  }
  /** When Android's back button closed the app. */
  const leavings: number[] = []
  /** When the app started its script anew, which ends this one. */
  const restarts: number[] = []
  /** When it fetched a newer script. */
  const downloads: number[] = []
  const update = {isAvailable: true, isNew: true, manifestString: JSON.stringify({id: 'newer'})}
  const picked = {time: 0}
  const pick = (action: string) => ({
    open: async () =>
      picked.time ? {action, timestamp: picked.time, utcOffset: 0} : {action: 'dismissedAction'},
  })
  /** What was handed to other apps. */
  const opened: string[] = []
  const answers: Answers = {
    ...playDevice({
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
        void setTimeout(guard(() => answer(realm.enter({app_state: appState})))),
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
    RNCNetInfo: {getCurrentState: async () => readLine()},
    ...backEnd.answers,
    ...installAnimations(realm, renderer),
    ...notifications.answers,
    ...playAnimations(emit, realm.enter),
    ...playPayments(emit, ports.functions, wallet),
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
      openURL: async (url: string) => void opened.push(url),
    },
    LinkingManager: {
      getInitialURL: async () => openedWith ?? null,
      openURL: async (url: string) => void opened.push(url),
    },
    NativeDOMCxx: renderer.dom,
  }

  inSheet('ExponentImagePicker', 'launchImageLibraryAsync')
  inSheet('ExponentImagePicker', 'launchCameraAsync')
  inSheet('StripeSdk', 'presentPaymentSheet')
  inActivity('ExponentImagePicker', 'launchImageLibraryAsync')
  inActivity('ExponentImagePicker', 'launchCameraAsync')
  inActivity('StripeSdk', 'presentPaymentSheet', {keepsTimers: true})
  inActivity('StripeSdk', 'confirmPayment')
  inActivity('StripeSdk', 'confirmSetupIntent')
  inActivity('StripeSdk', 'handleNextAction')
  inActivity('StripeSdk', 'handleNextActionForSetup')

  const built = new Map<string, unknown>()
  const nativeModule = (name: string) => {
    if (!built.has(name)) {
      const module = declared.turboModules.get(name) ?? declared.olderModules.get(name)
      built.set(name, module ? buildTurboModule(module, answers[name], native) : null)
    }
    return built.get(name)
  }

  playFormats(realm, platform)
  Object.assign(global, {
    HermesInternal: {
      enablePromiseRejectionTracker: () => undefined,
      getRuntimeProperties: () => realm.enter({}),
      hasPromise: () => true,
    },
    RN$Bridgeless: true,
    RN$LegacyInterop_UIManager_getConstants: () => realm.enter({}),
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
    expo: openExpo(declared.expoModules, answers, native),
    global,
    nativeFabricUIManager: realm.guardAll(renderer.manager),
    nativeLoggingHook: (text: string, level: number) => {
      if (process.env.PHONE_LOG) console.log(levels[level], text)
    },
    nativeModuleProxy: new Proxy({}, {get: (_, name) => nativeModule(String(name))}),
    nativePerformanceNow: () => performance.now(),
  })

  realm.run(withGifs(readFileSync(script, 'utf8'), ports.functions), script)
  if (failures.length > 0) throw new Error(`The script doesn't start:\n${failures.join('\n')}`)
  // The app takes the place of the phone's own handler, and answers with a screen.
  const {reportFatalError} = global.ErrorUtils
  global.ErrorUtils.reportFatalError = (error: Error) => {
    failures.push(String(error?.stack ?? error))
    reportFatalError(error)
  }

  let rootTag = 1
  const openScreen = (link?: string) => {
    // An iPhone goes on naming the link that started the script.
    if (isAndroid) openedWith = link
    rootTag += 10
    // With scenes an iPhone's app is still in the background here (withNativeShell.cjs).
    const initialProps = isAndroid ? {} : {isHeadless: appState === 'background', link: link ?? ''}
    call('AppRegistry', 'runApplication', 'Zorvi', {fabric: true, initialProps, rootTag})
    if (appState !== 'active') setTimeout(() => moveTo('active'), arrival)
  }
  if (!isClosed) openScreen(openedWith)

  /** Swiped away. */
  const close = () => {
    isOver = true
    return backEnd.close()
  }
  /** Waits until something stands on the screen: by its test id, its label or its text. */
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
    /** The system takes the screen away and keeps the script. */
    closeScreen: () => {
      moveTo('background')
      global.RN$stopSurface(rootTag)
    },
    downloads,
    emit,
    failures,
    files,
    /** By the button that Android phones have. */
    /** A window of the system's own takes it from the app. */
    goBack: () => {
      const window = renderer.topWindow()
      if (window) renderer.send(window, 'topRequestClose')
      else emit('hardwareBackPress')
    },
    moveTo,
    notifications,
    leavings,
    opened,
    /** Draws the app on the script that runs. */
    openScreen,
    openLink: (url: string) => emit('url', {url}),
    /** Beside a sheet, to close it. */
    pressAt: async (x: number, y: number) => {
      const view = renderer.at(x, y)
      if (view) renderer.press(view)
      await wait(moment)
    },
    press: async (wanted: string) => {
      await see(wanted, isReady)
      await wait(Math.max(glance, lastPress + betweenPresses - Date.now()))
      renderer.press(await see(wanted, isReady))
      lastPress = Date.now()
      await wait(moment)
    },
    read: renderer.read,
    /** As when a phone has slept, or is in a tunnel: the listeners come back by themselves. */
    setOnline: (online: boolean) => {
      isOnline = online
      backEnd.setOnline(online)
      emit('netInfo.networkStatusDidChange', {details: null, ...readLine()})
    },
    renderer,
    restarts,
    stay,
    /** What the person chooses in Android's dialogs of dates and times. */
    picked,
    token,
    wallet,
    answers,
    backEnd,
    realm,
    see,
    turnPage: async (wanted: string) => {
      await see(wanted)
      await wait(glance)
      renderer.turnPage(await see(wanted))
      await wait(moment)
    },
    type: async (wanted: string, text: string) => {
      renderer.type(await see(wanted), text)
      await wait(moment)
    },
  }
}
