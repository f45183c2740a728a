import type {ReactNode} from 'react'

/** Waits for the registration area. */
export const RegistrationFlow: (props: {
  eventId: string
  onDismiss: () => void
  visible: boolean
}) => ReactNode = () => null
