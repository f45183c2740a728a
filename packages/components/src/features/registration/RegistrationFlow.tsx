import type {PersonalInvite} from '../invites/personalInvite'

type RegistrationFlowProps = {
  eventId: string
  invite?: PersonalInvite | null
  onDismiss: () => void
  visible: boolean
}

export function RegistrationFlow(_props: RegistrationFlowProps) {
  return null
}
