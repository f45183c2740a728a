import {MessageFlags, type MessageFlagsRecord} from '@/model/chat/chatRecords'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'

type DialogProps = {
  onDismiss: () => void
  onSend: (flags?: MessageFlagsRecord) => void
  visible: boolean
}

/** Asks whether an announcement also goes out by e-mail. */
export function AnnouncementDialog({onDismiss, onSend, visible}: DialogProps) {
  const {t} = useTranslation()
  return (
    <ZorviDialog
      actions={[
        {
          color: NewPalette.secondary.base,
          label: t('topics:inAppOnly'),
          onPress: () => onSend({[MessageFlags.SUPPRESS_ANNOUNCEMENT_EMAIL]: true}),
        },
        {label: t('topics:inAppAndEmail'), onPress: () => onSend()},
      ]}
      body={t('topics:sendAnnouncementConfirmationBody')}
      onDismiss={onDismiss}
      title={t('topics:sendAnnouncementConfirmationTitle')}
      visible={visible}
    />
  )
}
