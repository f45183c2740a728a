import {useEffect, useState, useSyncExternalStore} from 'react'
import {createListeners} from '@/model/store/createListeners'
import type {PaymentError, PaymentSheetOptions} from '../PaymentSdk'

type Answer = {error?: PaymentError}

type Question =
  | {clientSecret: string; kind: 'authentication'; pageUrl: string}
  | {kind: 'sheet'; options: PaymentSheetOptions}

/** What the payment part asks the person, in a window above the screen that pays. */
type PaymentWindow = Question & {finish: (answer: Answer) => void}

/** The bank's question stands above the sheet in which the card was chosen. */
let windows: readonly PaymentWindow[] = []
const noWindows: readonly PaymentWindow[] = []
/** Those who can draw the windows; the last one stands on top. */
let hosts: readonly object[] = []
const listeners = createListeners()

/** Opens a window and answers once the person is done with it. */
export const openPaymentWindow = (question: Question) =>
  new Promise<Answer>(resolve => {
    const finish = (answer: Answer) => {
      windows = windows.filter(window => window !== opened)
      listeners.notify()
      resolve(answer)
    }
    const opened: PaymentWindow = {...question, finish}
    windows = [...windows, opened]
    listeners.notify()
  })

/** The open windows, for the topmost of those who could draw them. */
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
