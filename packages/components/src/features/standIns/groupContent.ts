import type {ReactNode} from 'react'

/** Waits for the group content area: no group has benefits or pages yet. */
export const Benefits = (): ReactNode => null
export const Documents = (): ReactNode => null
