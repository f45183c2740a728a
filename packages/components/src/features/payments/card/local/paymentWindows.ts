import {useEffect, useState, useSyncExternalStore} from 'react'
import type {PaymentError, PaymentSheetOptions} from '../PaymentSdk'

type Answer = {error?: PaymentError}

/** What the payment part asks the person, in a window above the screen that pays. */
export type PaymentWindow = {finish: (answer: Answer) => void} & (
  | {clientSecret: string; kind: 'authentication'; pageUrl: string}
  | {kind: 'sheet'; options: PaymentSheetOptions}
)

let shown: PaymentWindow | null = null
/** Those who can draw the window; the last one stands on top. */
let hosts: object[] = []
const listeners = new Set<() => void>()

const change = (apply: () => void) => {
  apply()
  for (const listener of listeners) listener()
}

const subscribe = (listener: () => void) => {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

type Question =
  | {clientSecret: string; kind: 'authentication'; pageUrl: string}
  | {kind: 'sheet'; options: PaymentSheetOptions}

/** Opens a window and answers once the person is done with it. */
export const askInWindow = (question: Question) =>
  new Promise<Answer>(resolve => {
    const finish = (answer: Answer) => {
      change(() => {
        shown = null
      })
      resolve(answer)
    }
    change(() => {
      shown = {...question, finish}
    })
  })

/** The open window, for the topmost of those who could draw it. */
export const usePaymentWindow = () => {
  const [host] = useState(() => ({}))
  useEffect(() => {
    change(() => {
      hosts = [...hosts, host]
    })
    return () =>
      change(() => {
        hosts = hosts.filter(other => other !== host)
      })
  }, [host])
  return useSyncExternalStore(subscribe, () => (hosts.at(-1) === host ? shown : null))
}
