import type {ReactNode} from 'react'
import {AuthenticationWindow} from './AuthenticationWindow'
import {LocalPaymentSheet} from './LocalPaymentSheet'
import {usePaymentWindows} from './paymentWindows'

/** Renders the windows that localPaymentSdk opens, above the screen that pays. */
export function LocalPaymentWindows({children}: {children: ReactNode}) {
  const windows = usePaymentWindows()
  return (
    <>
      {children}
      {windows.map(window =>
        window.kind === 'sheet' ? (
          <LocalPaymentSheet key={window.kind} {...window} />
        ) : (
          <AuthenticationWindow key={window.kind} {...window} />
        ),
      )}
    </>
  )
}
