import type {ReactNode} from 'react'
import type {PlatformPayButtonProps} from '@/model/registration/platformPay'

/** Stripe's React Native SDK doesn't support Apple Pay in browsers. */
export const PlatformPayButton: (props: PlatformPayButtonProps) => ReactNode = () => null
