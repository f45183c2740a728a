import type {ReactNode} from 'react'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {PaymentLibraryProvider} from './paymentLibrary'

/** Required around card forms and payments. Providers can be nested. */
export function StripeElementsProvider({children}: {children: ReactNode}) {
  const {APPLE_PAY_MERCHANT_ID, DEEP_LINK_SCHEME, STRIPE_PUBLISHABLE_KEY} = useZorviConfig()
  return (
    <PaymentLibraryProvider
      merchantIdentifier={APPLE_PAY_MERCHANT_ID}
      publishableKey={STRIPE_PUBLISHABLE_KEY}
      urlScheme={DEEP_LINK_SCHEME}
    >
      {children}
    </PaymentLibraryProvider>
  )
}
