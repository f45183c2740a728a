import {useEffect, useState, useSyncExternalStore} from 'react'
import {createListeners} from '@/model/store/createListeners'
import type {PaymentError, PaymentSheetOptions} from '../PaymentSdk'

type Result = {error?: PaymentError}

type WindowContent =
  | {clientSecret: string; kind: 'authentication'; pageUrl: string}
  | {kind: 'sheet'; options: PaymentSheetOptions}

/** A payment sheet or an authentication window, above the screen that pays. */
type PaymentWindow = WindowContent & {finish: (result: Result) => void}

/** The open windows, topmost last: authentication opens above the payment sheet. */
let windows: readonly PaymentWindow[] = []
const noWindows: readonly PaymentWindow[] = []
/** The mounted components that can render the windows, topmost last. */
let hosts: readonly object[] = []
const listeners = createListeners()

/** Opens a window. Resolves when the user has finished with it. */
export const openPaymentWindow = (content: WindowContent) =>
  new Promise<Result>(resolve => {
    const finish = (result: Result) => {
      windows = windows.filter(window => window !== opened)
      listeners.notify()
      resolve(result)
    }
    const opened: PaymentWindow = {...content, finish}
    windows = [...windows, opened]
    listeners.notify()
  })

/** Returns the open windows to the topmost host, and none to the others. */
export const usePaymentWindows = () => {
  const [host] = useState(() => ({}))
  useEffect(() => {
    hosts = [...hosts, host]
    listeners.notify()
    return () => {
      hosts = hosts.filter(other => other !== host)
      listeners.notify()
    }
  }, [host])
  return useSyncExternalStore(listeners.subscribe, () =>
    hosts.at(-1) === host ? windows : noWindows,
  )
}
