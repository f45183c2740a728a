import {useTranslation} from '@/translations/useTranslation'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {TestId} from '@/ui/testIds/TestId'
import {EmailInviteForm, type EmailInviteFormProps} from './EmailInviteForm'

type EmailInviteModalProps = EmailInviteFormProps & {onDismiss: () => void; visible: boolean}

export function EmailInviteModal({onDismiss, visible, ...invite}: EmailInviteModalProps) {
  const {t} = useTranslation()
  return (
    <NativeModal
      closeButton
      headerTestID={TestId.InviteByEmail_Modal}
      onDismiss={onDismiss}
      title={t('invites:inviteByEmail')}
      visible={visible}
    >
      {visible && <EmailInviteForm {...invite} />}
    </NativeModal>
  )
}
