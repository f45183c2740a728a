import {useContext} from 'react'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {TestId} from '@/ui/testIds/TestId'

/** Asks for confirmation before the user registers for an event that has ended. */
export function PastEventWarning(props: {onDismiss: () => void; visible: boolean}) {
  const [, change] = useContext(ActiveEventContext)
  const {t} = useTranslation()
  return (
    <NewZorviDialog
      {...props}
      actions={[
        {
          label: t('shared:cancel'),
          size: 'large',
          testID: TestId.EventAction_PastEventWarningCancel,
        },
        {
          label: t('events:rsvpRegister'),
          mode: 'outlined',
          onPress: () => change({showRegistrationFlow: true}),
          size: 'large',
        },
      ]}
      body={t('events:confirmRegistrationForPastEventDescription')}
      title={t('events:confirmRegistrationForPastEvent')}
    />
  )
}
