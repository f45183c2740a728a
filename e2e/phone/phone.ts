/**
 * A phone for the script that phones get. All that is native there is played by the files beside this
 * one, after what the installed libraries say of their native halves; the back end is the local one.
 */
import {readFileSync} from 'node:fs'
import {setTimeout as wait} from 'node:timers/promises'
import {playDevice} from './device.ts'
import {type BackEndPorts, createBackEnd} from './backEnd.ts'
import type {Platform} from './declarations/libraries.ts'
import {readDeclarations} from './declarations/readDeclarations.ts'
import {playFormats} from './engine.ts'
import {openExpo} from './expoModules.ts'
import {type Answers, buildTurboModule} from './turboModules.ts'
import {playNotifications} from './notifications.ts'
import {playPayments} from './payments.ts'
import {openRealm} from './realm.ts'
import {until} from './until.ts'
import type {View} from './View.ts'
import {createRenderer} from './renderer.ts'
import {installAnimations} from './worklets.ts'

type PhoneOptions = {
  /** Hand it on to start again. */
  files?: Files
  /** Started by the system for a push alone: there is no screen. */
  isClosed?: boolean
  /** The id of the notification that was pressed to start the app. */
  openedBy?: string
  platform?: Platform
  ports: BackEndPorts
  script: string
}

/** What the phone keeps when the app is closed. */
export type Files = Map<string, Map<string, unknown>>

/** Nobody is faster than the next picture. */
const moment = 50
/** Two presses in less count as one made twice. */
const betweenPresses = 1000
/** What has just come into being is still on its way to its place, where nobody can press it. */
const glance = 300
const levels = ['debug', 'log', 'warn', 'error']
const size = {height: 844, width: 390}

/** A control that still works on something takes no press. */
const isReady = ({props: {accessibilityState}}: View) =>
  !accessibilityState?.busy && !accessibilityState?.disabled

let phones = 0

export const startPhone = ({
  files = new Map(),
  isClosed = false,
  openedBy,
  platform = 'android',
  ports,
  script,
}: PhoneOptions) => {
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

  let lastTask = 0
  const notifications = playNotifications({
    emit,
    files,
    isInFront: !isClosed,
    openedBy,
    platform,
    startTask: (name, data) =>
      setTimeout(guard(() => call('AppRegistry', 'startHeadlessTask', ++lastTask, name, data))),
  })
  const renderer = createRenderer(realm, size, report)
  const native = {failures, realm}
  const account = files.get('account') ?? new Map([['name', `phone ${phones++}`]])
  files.set('account', account)
  const backEnd = createBackEnd(
    (event, body) => emit(`rnfb_${event}`, body),
    ports,
    String(account.get('name')),
  )
  const answers: Answers = {
    ...playDevice({declared, files, platform, realm, size}),
    ...backEnd.answers,
    ...installAnimations(realm, renderer),
    ...notifications.answers,
    ...playPayments(emit, ports.functions),
    NativeDOMCxx: renderer.dom,
  }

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
    cancelAnimationFrame: clearTimeout,
    clearInterval,
    clearTimeout,
    expo: openExpo(declared.expoModules, answers, native),
    global,
    nativeFabricUIManager: realm.guardAll(renderer.manager),
    nativeLoggingHook: (text: string, level: number) => {
      if (process.env.PHONE_LOG) console.log(levels[level], text)
    },
    nativeModuleProxy: new Proxy({}, {get: (_, name) => nativeModule(String(name))}),
    nativePerformanceNow: () => performance.now(),
    requestAnimationFrame: (run: (time: number) => void) =>
      setTimeout(
        guard(() => run(performance.now())),
        16,
      ),
    setInterval: (run: () => void, pause: number) => setInterval(guard(run), pause),
    setTimeout: (run: () => void, pause: number) => setTimeout(guard(run), pause),
  })

  realm.run(readFileSync(script, 'utf8'), script)
  if (failures.length > 0) throw new Error(`The script doesn't start:\n${failures.join('\n')}`)
  // The app takes the place of the phone's own handler, and answers with a screen.
  const {reportFatalError} = global.ErrorUtils
  global.ErrorUtils.reportFatalError = (error: Error) => {
    failures.push(String(error?.stack ?? error))
    reportFatalError(error)
  }
  if (!isClosed) {
    call('AppRegistry', 'runApplication', 'Zorvi', {fabric: true, initialProps: {}, rootTag: 1})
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
    /** Swiped away. */
    close: () => {
      isOver = true
      return backEnd.close()
    },
    emit,
    failures,
    files,
    /** By the button that Android phones have. */
    goBack: () => emit('hardwareBackPress'),
    moveTo: (state: 'active' | 'background') => {
      notifications.setInFront(state === 'active')
      emit('appStateDidChange', {app_state: state})
    },
    notifications,
    openLink: (url: string) => emit('url', {url}),
    press: async (wanted: string) => {
      await see(wanted, isReady)
      await wait(Math.max(glance, lastPress + betweenPresses - Date.now()))
      renderer.press(await see(wanted, isReady))
      lastPress = Date.now()
      await wait(moment)
    },
    read: renderer.read,
    see,
    type: async (wanted: string, text: string) => {
      renderer.type(await see(wanted), text)
      await wait(moment)
    },
  }
}
