import type {ReactNode} from 'react'

/**
 * Services around the whole app whose areas are not built yet: nothing reads them so far. Each
 * provider gives way to its area's own.
 */
const passOn = ({children}: {children: ReactNode}) => children

/** Waits for the events area. */
export const AddToCalendarProvider = passOn
/** Waits for the group content area. */
export const GroupFeedbackModal = () => null
