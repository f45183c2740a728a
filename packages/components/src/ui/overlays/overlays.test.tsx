import {configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen, within} from '@testing-library/react-native'
import {getDefaultStore} from 'jotai'
import {type ReactNode, useEffect, useState} from 'react'
import {BackHandler, DeviceEventEmitter, Platform, StatusBar, Text} from 'react-native'
import {PaperProvider} from 'react-native-paper'
import {Provider} from 'react-redux'
import {UserEventsReducer} from '@/model/analytics/userEventsSlice'
import {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {functionsDependencies} from '@/model/data/calls/functionsDependencies'
import {ShowAppUpgradeModalAtom} from '@/model/device/upgradePromptAtoms'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {BlackoutModal} from './BlackoutModal'
import {NewZorviDialog} from './dialogs/NewZorviDialog'
import {ZorviAlert} from './dialogs/ZorviAlert'
import {ZorviDialog} from './dialogs/ZorviDialog'
import {AboveScreens} from './layers/AboveScreens'
import {hasOpenOverlay} from './layers/openOverlays'
import {OverlayHost} from './layers/OverlayHost.native'
import {ScreenInViewContext} from './layers/screenInView'
import {ZorviContextualMenu} from './menus/ZorviContextualMenu'
import {FullScreenToast} from './FullScreenToast'
import {NativeModal} from './NativeModal'
import type {SnackbarOptions} from './snackbar/snackbarOptions'
import {SnackbarProvider} from './snackbar/SnackbarProvider'
import {useShowSnackbar} from './snackbar/useShowSnackbar'
import {useHardwareBack} from './useHardwareBack'
import {ZorviModal} from './ZorviModal'

// Jest would otherwise load two copies of React Native Paper.
jest.mock('react-native-paper/lib/module/components/Portal/PortalHost', () =>
  jest.requireActual('react-native-paper/lib/commonjs/components/Portal/PortalHost'),
)

beforeEach(() => jest.useFakeTimers())
afterEach(() => {
  jest.restoreAllMocks()
  jest.useRealTimers()
})

const pass = (milliseconds: number) => act(async () => jest.advanceTimersByTime(milliseconds))

const inApp = (content: ReactNode) => (
  <Provider
    store={configureStore({
      reducer: {userEvents: UserEventsReducer},
    })}
  >
    <PaperProvider>
      <SnackbarProvider>{content}</SnackbarProvider>
    </PaperProvider>
  </Provider>
)

let show: (options: SnackbarOptions) => void
function Screen({children}: {children?: ReactNode}) {
  const showSnackbar = useShowSnackbar()
  useEffect(() => {
    show = showSnackbar
  }, [showSnackbar])
  return children
}

describe('a snackbar', () => {
  it('is replaced immediately by a new one, which shows for its full time', async () => {
    const completed: string[] = []
    await render(inApp(<Screen />))
    await act(async () => show({onCompleted: () => completed.push('first'), text: 'first'}))
    await pass(6000)
    await act(async () => show({onCompleted: () => completed.push('second'), text: 'second'}))
    expect(screen.queryByText('first', {includeHiddenElements: true})).toBeNull()
    await pass(6999)
    expect(completed).toEqual([])
    await pass(1)
    expect(completed).toEqual(['second'])
  })

  it('shows and completes once while a modal covers the screen', async () => {
    const onCompleted = jest.fn()
    await render(
      inApp(
        <Screen>
          <NativeModal visible />
        </Screen>,
      ),
    )
    await act(async () => show({onCompleted, text: 'saved'}))
    expect(screen.getAllByText('saved', {includeHiddenElements: true})).toHaveLength(1)
    await pass(7000)
    expect(onCompleted).toHaveBeenCalledTimes(1)
  })
})

const invitation = <Text>Invite</Text>

it.each([
  [
    'a sheet closes with its screen and reopens with it',
    0,
    <ZorviContextualMenu key="" visible>
      {invitation}
    </ZorviContextualMenu>,
  ],
  [
    "a sheet that can't be dismissed stays open",
    1,
    <ZorviContextualMenu dismissable={false} key="" visible>
      {invitation}
    </ZorviContextualMenu>,
  ],
  [
    'a question closes with its screen and reopens with it',
    0,
    <ZorviDialog actions={[{label: 'Yes'}]} key="" title="Invite" visible />,
  ],
  [
    'a QR code closes with its screen and reopens with it',
    0,
    <BlackoutModal key="" onDismiss={() => undefined} visible>
      {invitation}
    </BlackoutModal>,
  ],
  ['a message stays open', 1, <ZorviAlert key="" text={['Invite', 'Sent']} />],
])('%s', async (_, count, overlay) => {
  const createElement = (isInView: boolean) =>
    inApp(<ScreenInViewContext value={isInView}>{overlay}</ScreenInViewContext>)
  const {rerender} = await render(createElement(true))
  await pass(500)
  await rerender(createElement(false))
  await pass(500)
  expect(screen.queryAllByText('Invite')).toHaveLength(count)
  await rerender(createElement(true))
  expect(screen.getByText('Invite')).toBeOnTheScreen()
})

describe('an error while a sheet is open', () => {
  const failure = {text: 'Something went wrong', variant: 'danger'} as const
  const count = () => screen.queryAllByText(failure.text, {includeHiddenElements: true}).length

  it('shows once, above the sheet, even if sent from the screen behind', async () => {
    const createElement = (visible: boolean) =>
      inApp(
        <Screen>
          <ZorviContextualMenu visible={visible}>
            <Text>Delete it?</Text>
          </ZorviContextualMenu>
        </Screen>,
      )
    const {rerender} = await render(createElement(true))
    await act(async () => show(failure))
    expect(count()).toBe(1)
    // The last element is rendered on top.
    const texts = screen.container.queryAll(({type}) => type === 'Text')
    expect(texts.at(-1)).toHaveTextContent(failure.text)
    await rerender(createElement(false))
    expect(count()).toBe(1)
  })

  it('shows on the screen if the sheet that sent it has closed meanwhile', async () => {
    const createElement = (visible: boolean) =>
      inApp(
        <ZorviContextualMenu visible={visible}>
          <Screen />
        </ZorviContextualMenu>,
      )
    const {rerender} = await render(createElement(true))
    await rerender(createElement(false))
    await act(async () => show(failure))
    expect(count()).toBe(1)
  })

  it('is cleared by pressing the same button again, but not by another button', async () => {
    await render(
      inApp(
        <Screen>
          <NewZorviButton label="Go on" onPress={() => undefined} />
          <NewZorviButton label="Check in Bea" onPress={() => undefined} />
        </Screen>,
      ),
    )
    await act(async () => show({text: 'Saved'}))
    await fireEvent.press(screen.getByText('Go on'))
    expect(screen.getByText('Saved')).toBeOnTheScreen()
    await act(async () => show(failure))
    await pass(2000)
    await fireEvent.press(screen.getByText('Check in Bea'))
    expect(count()).toBe(1)
    await pass(2000)
    await fireEvent.press(screen.getByText('Go on'))
    expect(count()).toBe(0)
  })
})

/** Like Android, calls the newest handler first, until one returns true. */
const mockBackButton = () => {
  jest.replaceProperty(Platform, 'OS', 'android')
  const handlers: Parameters<typeof BackHandler.addEventListener>[1][] = []
  jest.spyOn(BackHandler, 'addEventListener').mockImplementation((_event, handler) => {
    handlers.push(handler)
    return {remove: () => handlers.splice(handlers.indexOf(handler), 1)}
  })
  return DeviceEventEmitter.addListener('hardwareBackPress', event =>
    handlers.findLast(handler => handler(event)),
  )
}

it.each([
  ['a sheet', ZorviContextualMenu],
  ['a full-screen toast', FullScreenToast],
  ['a modal box', ZorviModal],
])("Android's back button closes %s before the modal that contains it", async (_, Cover) => {
  const back = mockBackButton()
  const closed: string[] = []
  const createElement = (isCoverVisible: boolean) =>
    inApp(
      <NativeModal onDismiss={() => closed.push('window')} visible>
        <Cover onDismiss={() => closed.push('cover')} visible={isCoverVisible} />
      </NativeModal>,
    )
  const {rerender} = await render(createElement(false))
  await rerender(createElement(true))
  const [nativeWindow] = screen.container.queryAll(({type}) => type === 'Modal')
  const pressBack = () => fireEvent(nativeWindow, 'requestClose')
  await pressBack()
  expect(closed).toEqual(['cover'])
  await rerender(createElement(false))
  await pressBack()
  expect(closed).toEqual(['cover', 'window'])
  back.remove()
})

it("Android's back button ignores a modal and its steps while another screen covers them", async () => {
  const back = mockBackButton()
  const pressBack = () => act(async () => DeviceEventEmitter.emit('hardwareBackPress'))
  const calls: string[] = []
  function BackTarget({name}: {name: string}) {
    useHardwareBack(true, () => calls.push(name))
    return null
  }
  const createElement = (isInView: boolean, hasSecondStep: boolean) =>
    inApp(
      <>
        <BackTarget name="navigation" />
        <ScreenInViewContext value={isInView}>
          <NativeModal onDismiss={() => calls.push('modal')} visible>
            {hasSecondStep && <BackTarget name="second step" />}
          </NativeModal>
        </ScreenInViewContext>
      </>,
    )
  const {rerender} = await render(createElement(true, false))
  await rerender(createElement(true, true))
  await rerender(createElement(false, true))
  await pressBack()
  await rerender(createElement(true, true))
  await pressBack()
  expect(calls).toEqual(['navigation', 'second step'])
  back.remove()
})

it('a sheet opens in a modal that stays in front of another screen', async () => {
  await render(
    inApp(
      <ScreenInViewContext value={false}>
        <NativeModal visible>
          <ZorviContextualMenu visible>
            <Text>Card number</Text>
          </ZorviContextualMenu>
        </NativeModal>
      </ScreenInViewContext>,
    ),
  )
  expect(screen.getByText('Card number')).toBeOnTheScreen()
})

it('on Android, a snackbar shows on the screen that covers a modal, not inside the hidden modal', async () => {
  jest.replaceProperty(Platform, 'OS', 'android')
  const createElement = (isInView: boolean) =>
    inApp(
      <Screen>
        <ScreenInViewContext value={isInView}>
          <NativeModal visible />
        </ScreenInViewContext>
      </Screen>,
    )
  const countInModal = () => {
    const [modal] = screen.container.queryAll(({type}) => type === 'Modal')
    return within(modal).queryAllByText('Not sent').length
  }
  const {rerender} = await render(createElement(true))
  await rerender(createElement(false))
  await act(async () => show({text: 'Not sent'}))
  expect(screen.getAllByText('Not sent')).toHaveLength(1)
  expect(countInModal()).toBe(0)
  await rerender(createElement(true))
  expect(countInModal()).toBe(1)
})

it('an overlay in AboveScreens shows above an open modal, and stays when that closes', async () => {
  const createElement = (isWindowOpen: boolean) =>
    inApp(
      <>
        <AboveScreens>
          <ZorviModal visible>
            <Text>Enter the code</Text>
          </ZorviModal>
        </AboveScreens>
        <NativeModal visible={isWindowOpen} />
      </>,
    )
  const textsInWindow = () =>
    screen.container
      .queryAll(({type}) => type === 'Modal')
      .flatMap(nativeWindow => within(nativeWindow).queryAllByText('Enter the code'))
  const {rerender} = await render(createElement(true))
  await pass(500)
  expect(textsInWindow()).toHaveLength(1)
  await rerender(createElement(false))
  await pass(500)
  expect(textsInWindow()).toHaveLength(0)
  expect(screen.getAllByText('Enter the code')).toHaveLength(1)
})

it('an overlay in AboveScreens is not hidden together with the modal that contains it', async () => {
  jest.replaceProperty(Platform, 'OS', 'android')
  await render(
    inApp(
      <OverlayHost>
        <Text>Screen</Text>
        <ScreenInViewContext value={false}>
          <NativeModal visible>
            <AboveScreens>
              <ZorviModal visible>
                <Text>Discard the changes?</Text>
              </ZorviModal>
            </AboveScreens>
          </NativeModal>
        </ScreenInViewContext>
      </OverlayHost>,
    ),
  )
  await pass(500)
  const [hidden] = screen.container.queryAll(({type}) => type === 'Modal')
  expect(within(hidden).queryByText('Discard the changes?')).toBeNull()
  expect(screen.getByText('Discard the changes?')).toBeTruthy()
  // Screen readers only reach the overlay.
  expect(screen.queryByText('Screen')).toBeNull()
})

it('a full-screen modal sets the status bar after it has opened: iOS ignores an earlier style', async () => {
  const setStatusBar = jest.spyOn(StatusBar, 'pushStackEntry')
  await render(inApp(<NativeModal presentationStyle="fullScreen" visible />))
  expect(setStatusBar).not.toHaveBeenCalled()
  await fireEvent(screen.container.queryAll(({type}) => type === 'Modal')[0], 'show')
  expect(setStatusBar).toHaveBeenCalledWith({barStyle: 'dark-content'})
})

describe('an error that is the same for all requests', () => {
  const fail = (code: string) =>
    functionsDependencies().globalErrorHandler?.handleError({
      error: new FirebaseFunctionsError({code}),
    })

  it('shows on the open sheet, and on the screen once that is closed', async () => {
    const sheet = (visible: boolean) =>
      inApp(
        <ZorviContextualMenu visible={visible}>
          <Text>sheet</Text>
        </ZorviContextualMenu>,
      )
    const view = await render(sheet(true))
    let wasHandled: boolean | undefined
    await act(async () => {
      wasHandled = fail('deadline-exceeded')
    })
    expect(wasHandled).toBe(true)
    expect(screen.getByText('Slow Connection')).toBeOnTheScreen()

    await view.rerender(sheet(false))
    expect(screen.queryByText('Slow Connection')).toBeNull()
    await act(async () => void fail('deadline-exceeded'))
    expect(screen.getByText('Slow Connection')).toBeOnTheScreen()
  })

  it('shows for 15 seconds if the app is outdated, and opens the update prompt', async () => {
    await render(inApp(<Screen />))
    await act(async () => void fail('upgrade-required'))
    await pass(14_999)
    expect(screen.getByText('App upgrade required')).toBeOnTheScreen()
    await pass(1000)
    expect(screen.queryByText('App upgrade required')).toBeNull()
    await act(async () => void fail('upgrade-required'))
    await fireEvent.press(screen.getByText('Tap here to upgrade Zorvi'))
    expect(getDefaultStore().get(ShowAppUpgradeModalAtom)).toBe(true)
    // The open update prompt shows the same message, and a snackbar would cover its button.
    await act(async () => show({text: 'App upgrade required'}))
    expect(screen.queryByText('App upgrade required')).toBeNull()
    getDefaultStore().set(ShowAppUpgradeModalAtom, false)
  })

  it('of any other kind is left to the caller', async () => {
    const view = await render(inApp(null))
    expect(fail('already-exists')).toBe(false)
    await view.unmount()
    expect(functionsDependencies().globalErrorHandler).toBeNull()
  })
})

it('a modal box that is closed right after its screen has opened stays closed', async () => {
  const box = (visible: boolean) =>
    inApp(
      <ZorviModal visible={visible}>
        <Text>box</Text>
      </ZorviModal>,
    )
  const view = await render(box(true))
  await pass(50)
  await view.rerender(box(false))
  await pass(500)
  expect(screen.queryByText('box')).toBeNull()
  await view.rerender(box(true))
  expect(screen.getByText('box')).toBeOnTheScreen()
})

it('the overlay opened last is on top', async () => {
  const createElement = (hasBox: boolean, hasSheet: boolean) =>
    inApp(
      <>
        <ZorviModal visible={hasBox}>
          <Text>box</Text>
        </ZorviModal>
        <ZorviContextualMenu visible={hasSheet}>
          <Text>sheet</Text>
        </ZorviContextualMenu>
      </>,
    )
  const {rerender} = await render(createElement(false, false))
  const top = () => screen.container.queryAll(({type}) => type === 'Text').at(-1)
  await rerender(createElement(true, false))
  await rerender(createElement(false, false))
  await pass(500)
  await rerender(createElement(false, true))
  await rerender(createElement(true, true))
  await pass(500)
  expect(top()).toHaveTextContent('box')
})

it("the taps that opened a modal box don't close it", async () => {
  const close = jest.fn()
  const box = (visible: boolean) => inApp(<ZorviModal onDismiss={close} visible={visible} />)
  const view = await render(box(false))
  await view.rerender(box(true))
  const pressBackdrop = () =>
    fireEvent.press(screen.getByTestId('modal-backdrop', {includeHiddenElements: true}))
  await pass(100)
  await pressBackdrop()
  expect(close).not.toHaveBeenCalled()
  await pass(400)
  await pressBackdrop()
  expect(close).toHaveBeenCalledTimes(1)
})

it.each([
  ['with the value of its checkbox', true, [true]],
  ['without an argument', false, []],
])('a dialog runs its action, then closes %s', async (_, offerDontShowAgain, expected) => {
  const calls: unknown[] = []
  function Dialog() {
    const [visible, setVisible] = useState(true)
    return (
      <NewZorviDialog
        actions={[{label: 'Leave', onPress: () => calls.push('acted')}]}
        offerDontShowAgain={offerDontShowAgain}
        onDismiss={(...args) => {
          calls.push(args)
          setVisible(false)
        }}
        visible={visible}
      />
    )
  }
  await render(inApp(<Dialog />))
  if (offerDontShowAgain) await fireEvent.press(screen.getByRole('checkbox'))
  await fireEvent.press(screen.getByText('Leave'))
  expect(calls).toEqual(['acted', expected])
  expect(screen.queryByText('Leave')).toBeNull()
})

it("a dialog inside a modal hides the modal's content from screen readers", async () => {
  const createElement = (isAsking: boolean) => (
    <PaperProvider>
      <SnackbarProvider>
        <NativeModal visible>
          <Text>Ban from group</Text>
          <ZorviModal visible={isAsking} />
        </NativeModal>
      </SnackbarProvider>
    </PaperProvider>
  )
  const {rerender} = await render(createElement(false))
  expect(screen.getByText('Ban from group')).toBeTruthy()
  await rerender(createElement(true))
  expect(screen.queryByText('Ban from group')).toBeNull()
  await rerender(createElement(false))
  expect(screen.getByText('Ban from group')).toBeTruthy()
})

it('other overlays wait until a celebration has disappeared', async () => {
  const createElement = (visible: boolean) =>
    inApp(<BlackoutModal onDismiss={jest.fn()} visible={visible} />)
  const {rerender} = await render(createElement(true))
  await pass(1000)
  await rerender(createElement(false))
  expect(hasOpenOverlay()).toBe(true)
  await pass(1000)
  expect(hasOpenOverlay()).toBe(false)
})
