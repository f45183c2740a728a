import type {ReactNode} from 'react'
import type {PlatformPayButtonProps} from '@/model/registration/platformPay'

/** Browsers have no wallet that the provider's library could open. */
export const PlatformPayButton: (props: PlatformPayButtonProps) => ReactNode = () => null
