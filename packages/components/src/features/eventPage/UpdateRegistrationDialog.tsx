import Pencil from 'lucide-react-native/icons/pencil'
import X from 'lucide-react-native/icons/x'
import {useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseRemoveRsvp} from '@/model/events/EventsFirebase'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {getCancellationRefusalTextKey, hasGuestList} from '@/model/registration/registrationRules'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {MarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'

/** Lets the user edit or cancel their registration. */
export function UpdateRegistrationDialog({
  onDismiss,
  userId,
  visible,
}: {
  onDismiss: () => void
  userId: string
  visible: boolean
}) {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const [{eventAttendance, eventId, hasAlreadyPaid, registrationTypes}, change] =
    useContext(ActiveEventContext)
  const {t} = useTranslation()
  const [isCanceling, setIsCanceling] = useState(false)
  const [onlyType, ...others] = registrationTypes
  const hasNothingToEdit =
    !!onlyType &&
    others.length === 0 &&
    !hasGuestList({
      attendance: eventAttendance,
      pendingNewRegistrationTypeId: onlyType.id,
      registrationTypes,
      userId,
    })

  const cancel = async () => {
    logger.logEvent(AnalyticsEvent.Event_CancelRegistration, {eventId})
    setIsCanceling(true)
    try {
      await FirebaseRemoveRsvp(logger, {eventId, userId})
      onDismiss()
    } catch (error) {
      logger.logError(error, 'removing RSVP for event', {eventId, userId})
      showSnackbar({
        text: t(getCancellationRefusalTextKey(error, hasAlreadyPaid)),
        variant: 'danger',
      })
    }
    setIsCanceling(false)
  }
  return (
    <NewZorviDialog
      actions={null}
      body={hasAlreadyPaid ? t('events:cannotCancelRegistration') : undefined}
      onDismiss={onDismiss}
      title={t('events:rsvpUpdateRegistration')}
      visible={visible}
    >
      <MarkSending isSending={isCanceling} />
      <View style={styles.choices}>
        <NewZorviButton
          IconLeft={Pencil}
          disabled={hasNothingToEdit || isCanceling}
          label={t('events:rsvpEditRegistration')}
          mode="outlined"
          onPress={() => {
            logger.logEvent(AnalyticsEvent.Event_EditRegistration, {eventId})
            onDismiss()
            change({showRegistrationFlow: true})
          }}
          size="large"
          testID={TestId.EventAction_EditRegistration}
        />
        <NewZorviButton
          IconLeft={X}
          busy={isCanceling}
          color={NewPalette.error.base}
          disabled={hasAlreadyPaid}
          label={t('events:rsvpCancelRegistration')}
          mode="outlined"
          onPress={() => void cancel()}
          size="large"
          testID={TestId.EventAction_CancelRegistration}
        />
      </View>
    </NewZorviDialog>
  )
}

const styles = StyleSheet.create({
  choices: {gap: 12, marginTop: 12},
})
