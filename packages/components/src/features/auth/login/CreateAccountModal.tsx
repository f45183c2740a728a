import {useContext} from 'react'
import {JoinTopNav} from '@/features/groups/JoinTopNav'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {LoginAndRegistrationForm} from './LoginAndRegistrationForm'
import type {LoginEvent} from './LoginHeader'

type CreateAccountModalProps = {
  context: string
  event?: LoginEvent
  onDismiss: () => void
  onSuccess: (userId: string) => void
  visible: boolean
}

/** Asks a visitor to register before an action that needs an account. */
export function CreateAccountModal({
  context,
  event,
  onDismiss,
  onSuccess,
  visible,
}: CreateAccountModalProps) {
  const {communityProfile} = useContext(CommunityContext)
  return (
    <NativeModal onDismiss={onDismiss} presentationStyle="fullScreen" visible={visible}>
      <JoinTopNav communityProfile={communityProfile} onDismiss={onDismiss} />
      <LoginAndRegistrationForm
        context={context}
        event={event}
        mode="registration"
        onComplete={onSuccess}
      />
    </NativeModal>
  )
}
