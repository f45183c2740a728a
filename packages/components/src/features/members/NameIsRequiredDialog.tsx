import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'

type NameIsRequiredDialogProps = {
  /** What the person was about to do: "chat", "group"… */
  context: string
  onDismiss: () => void
  visible: boolean
}

/** Stops somebody whom the others could not tell from anybody else. */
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
