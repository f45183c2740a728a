import {useContext} from 'react'
import {StyleSheet, Text, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {IsPositiveRsvp, RsvpStatus} from '@/model/events/eventRecords'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {useWaitlistState} from '@/model/events/useWaitlistState'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {GandroContext} from '@/ui/flow/GandroContext'
import type {GandroStepComponentProps} from '@/ui/flow/GandroStep'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {type RegistrationFlowState, useRegistrationFlow} from './RegistrationFlowContext'
import {RegistrationNavContainer} from './RegistrationNavContainer'
import {SaveEventToCalendarDialog, useSaveEventToCalendar} from './SaveEventToCalendarDialog'

/** Shows the result of the registration, and offers to add the event to the calendar. */
export function AddToCalendarStep({screenName}: GandroStepComponentProps) {
  const logger = useLoggingService()
  const {onNext} = useContext(GandroContext)
  const {event, pendingNewRsvpState} = useRegistrationFlow().state
  const userId = useSelector(selectActiveUserId)
  const {isWaitlisted, waitlistPosition} = useWaitlistState({event, userId})
  const {t} = useTranslation()
  const isWaiting = isWaitlisted && pendingNewRsvpState === RsvpStatus.GOING
  const finish = () => void onNext()
  const saving = useSaveEventToCalendar(finish)
  return (
    <RegistrationNavContainer
      // Prevents going back to the payment.
      backDisabled={IsPaidEvent(event)}
      bottomElement={
        <>
          <NewZorviButton
            label={t('shared:done')}
            mode="outlined"
            onPress={finish}
            size="large"
            testID={TestId.EventRegistration_AddToCalendar_Next}
            width="100%"
          />
          <NewZorviButton
            label={t('events:addToCalendar')}
            onPress={() => {
              logger.logEvent(AnalyticsEvent.Event_AddToCalendar, {
                context: 'eventRegistrationFlow',
                eventId: event.eventId ?? '',
              })
              saving.save()
            }}
            size="large"
            testID={TestId.Event_AddToCalendar}
            width="100%"
          />
        </>
      }
      buttonLabel={null}
      screen={screenName}
    >
      <View style={styles.content}>
        <ZorviTypography align="center" role="heading" variant="title2-semibold">
          {isWaiting
            ? t('events:onWaitlistCount', {count: waitlistPosition})
            : t('events:youAreRegistered')}
        </ZorviTypography>
        <Text aria-hidden style={styles.emoji}>
          {isWaiting ? '⏳' : '🎉'}
        </Text>
      </View>
      <SaveEventToCalendarDialog saving={saving} />
    </RegistrationNavContainer>
  )
}

AddToCalendarStep.shouldShow = async ({pendingNewRsvpState}: RegistrationFlowState) =>
  IsPositiveRsvp(pendingNewRsvpState)

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING * 3, paddingTop: StyleConstants.SPACING * 3},
  emoji: {fontSize: 100, textAlign: 'center'},
})
