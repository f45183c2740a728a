import {act, fireEvent, render, renderHook, screen} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Platform} from 'react-native'
import {PaperProvider} from 'react-native-paper'
import {ZorviContextualMenu} from '../menus/ZorviContextualMenu'
import {NativeModal} from '../NativeModal'
import {SnackbarProvider} from '../snackbar/SnackbarProvider'
import {useIfStillOpen, useMarkSending} from './sendingOverlay'

// Jest would otherwise load two copies of React Native Paper.
jest.mock('react-native-paper/lib/module/components/Portal/PortalHost', () =>
  jest.requireActual('react-native-paper/lib/commonjs/components/Portal/PortalHost'),
)

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

const pass = (milliseconds: number) => act(async () => jest.advanceTimersByTime(milliseconds))

function Form({isSending}: {isSending: boolean}) {
  useMarkSending(isSending)
  return null
}

type Box = (props: {children: ReactNode; onDismiss: () => void}) => ReactNode

it.each<[string, Box]>([
  [
    'window',
    ({children, onDismiss}) => (
      <NativeModal closeButton onDismiss={onDismiss} title="Poll" visible>
        {children}
      </NativeModal>
    ),
  ],
  [
    'sheet',
    ({children, onDismiss}) => (
      <ZorviContextualMenu onDismiss={onDismiss} visible>
        {children}
      </ZorviContextualMenu>
    ),
  ],
])(
  'a %s stays open while its form is sending, unless the user chooses to leave',
  async (_, Box) => {
    const onDismiss = jest.fn()
    const createElement = (isSending: boolean) => (
      <PaperProvider>
        <SnackbarProvider>
          <Box onDismiss={onDismiss}>
            <Form isSending={isSending} />
          </Box>
        </SnackbarProvider>
      </PaperProvider>
    )
    const {rerender} = await render(createElement(true))
    await pass(1000)
    const close = async () => {
      await fireEvent.press(screen.getAllByLabelText(/^close$/i).at(-1)!)
      await pass(1000)
    }
    await close()
    expect(onDismiss).not.toHaveBeenCalled()

    // Sending has failed: the form is editable again and can be closed.
    await rerender(createElement(false))
    await pass(4000)
    expect(screen.queryByText('Still working')).toBeNull()
    await close()
    expect(onDismiss).toHaveBeenCalledTimes(1)

    await rerender(createElement(true))
    await close()
    await pass(4000)
    await fireEvent.press(screen.getByText('Leave'))
    expect(onDismiss).toHaveBeenCalledTimes(2)
  },
)

it('the end of sending changes no property of the native modal on Android, which would show a hidden one', async () => {
  const {restore} = jest.replaceProperty(Platform, 'OS', 'android')
  const createElement = (isSending: boolean) => (
    <PaperProvider>
      <SnackbarProvider>
        <NativeModal visible>
          <Form isSending={isSending} />
        </NativeModal>
      </SnackbarProvider>
    </PaperProvider>
  )
  const readProperties = () => {
    const [modal] = screen.container.queryAll(({type}) => type === 'Modal')
    return JSON.stringify({...modal.props, children: null})
  }
  const {rerender} = await render(createElement(true))
  const properties = readProperties()
  await rerender(createElement(false))
  expect(readProperties()).toBe(properties)
  restore()
})

it('does nothing when the form finishes after the user has left', async () => {
  const onDismiss = jest.fn()
  const {result, unmount} = await renderHook(() => useIfStillOpen(onDismiss))
  result.current()
  await unmount()
  result.current()
  expect(onDismiss).toHaveBeenCalledTimes(1)
})
