import {act, renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {useSavedSwitch} from './useSavedSwitch'

const openSwitch = async (save: (isOn: boolean) => Promise<unknown>) => {
  const snackbars = jest.fn()
  const hook = await renderHook((stored: boolean) => useSavedSwitch(stored, save), {
    initialProps: true,
    wrapper: ({children}: {children: ReactNode}) => (
      <SnackbarDispatchContext value={snackbars}>{children}</SnackbarDispatchContext>
    ),
  })
  return {
    deliver: (stored: boolean) => hook.rerender(stored),
    flip: (isOn: boolean) => act(async () => hook.result.current[1](isOn)),
    isOn: () => hook.result.current[0],
    snackbars,
  }
}

it('switches immediately, and follows a change from another device', async () => {
  const {deliver, flip, isOn} = await openSwitch(async () => undefined)
  await flip(false)
  expect(isOn()).toBe(false)
  await deliver(false)
  await deliver(true)
  expect(isOn()).toBe(true)
})

it('ends in the last chosen position on a slow connection', async () => {
  const saved: boolean[] = []
  const answers: (() => void)[] = []
  const {deliver, flip, isOn} = await openSwitch(isWanted => {
    saved.push(isWanted)
    return new Promise<void>(resolve => answers.push(resolve))
  })
  await flip(false)
  await flip(true)
  expect(saved).toEqual([false])
  await deliver(false)
  await act(async () => answers[0]())
  expect([isOn(), ...saved]).toEqual([true, false, true])
  await act(async () => answers[1]())
  await deliver(true)
  expect(isOn()).toBe(true)
})

it('switches back and shows an error when saving fails', async () => {
  const {flip, isOn, snackbars} = await openSwitch(() => Promise.reject(new Error('refused')))
  await flip(false)
  expect(isOn()).toBe(true)
  expect(snackbars).toHaveBeenLastCalledWith(expect.objectContaining({type: 'show'}))
})
