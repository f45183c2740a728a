import type {ReactNode} from 'react'
import {AuthenticationWindow} from './AuthenticationWindow'
import {LocalPaymentSheet} from './LocalPaymentSheet'
import {usePaymentWindow} from './paymentWindows'

/** Draws what the local payment part asks the person, above the screen that pays. */
export function LocalPaymentWindows({children}: {children: ReactNode}) {
  const window = usePaymentWindow()
  return (
    <>
      {children}
      {window?.kind === 'authentication' && <AuthenticationWindow {...window} />}
      {window?.kind === 'sheet' && <LocalPaymentSheet {...window} />}
    </>
  )
}
