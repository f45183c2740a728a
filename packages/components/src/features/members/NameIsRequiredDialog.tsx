import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'

type NameIsRequiredDialogProps = {
  /** What the user was about to do: "chat", "group"… */
  context: string
  onDismiss: () => void
  visible: boolean
}

/** Tells a user without a name to add one first, so that others can recognize them. */
export function NameIsRequiredDialog({onDismiss, visible}: NameIsRequiredDialogProps) {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <ZorviDialog
      actions={[
        {label: t('shared:close')},
        {label: t('shared:settings'), onPress: () => navigation.goToMyAccountScreen()},
      ]}
      body={t('shared:addNameBeforeProceeding')}
      onDismiss={onDismiss}
      title={t('login:nameMissing')}
      visible={visible}
    />
  )
}
