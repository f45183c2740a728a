import {useContext} from 'react'
import {Keyboard} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {longestRsvpMessage, RsvpStatus} from '@/model/events/eventRecords'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {joinLines} from '@/model/registration/registrationRules'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import type {GandroStepComponentProps} from '@/ui/flow/GandroStep'
import {StepIntro} from '@/ui/flow/StepIntro'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {DismissKeyboard} from '@/ui/keyboard/DismissKeyboard'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {type RegistrationFlowState, useRegistrationFlow} from './RegistrationFlowContext'
import {RegistrationNavContainer} from './RegistrationNavContainer'

/** Asks the hosts' question. The user is already registered, so this step only saves the reply. */
export function QuestionStep({screenName}: GandroStepComponentProps) {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {onNext} = useContext(GandroContext)
  const {change, state, updateRsvp} = useRegistrationFlow()
  const {t} = useTranslation()
  const {event, pendingMessage} = state

  const save = async () => {
    Keyboard.dismiss()
    logger.logEvent(AnalyticsEvent.Event_EditNote_Save, {
      context: 'eventRegistrationFlow',
      eventId: event.eventId ?? '',
    })
    const message = joinLines(pendingMessage)
    change({pendingMessage: message})
    try {
      await updateRsvp(state, message)
      await onNext()
    } catch (error) {
      logger.logError(error, 'failed to save the reply to the hosts', {
        eventId: event.eventId ?? '',
      })
      showSnackbar({text: t(refusalKey(error) ?? 'shared:genericError'), variant: 'danger'})
    }
  }
  return (
    <RegistrationNavContainer
      // Prevents going back to the payment.
      backDisabled={IsPaidEvent(event)}
      buttonLabel={t('shared:save')}
      onNext={() => void save()}
      screen={screenName}
      testIdNext={TestId.Event_RsvpMessageSave}
      testIdScroll={TestId.Event_AttendeeQuestion}
    >
      <DismissKeyboard style={{gap: StyleConstants.SPACING}}>
        <StepIntro title={t('events:questionFromHost')}>
          {t('events:questionFromHostBody')}
        </StepIntro>
        <ZorviTypography role="heading" variant="title2-semibold">
          {event.attendeeQuestions}
        </ZorviTypography>
        <NewZorviTextInput
          accessibilityLabel={event.attendeeQuestions}
          maxLength={longestRsvpMessage}
          multiline
          onChangeText={text => change({pendingMessage: text})}
          placeholder={t('events:rsvpQuestionPlaceholder')}
          returnKeyType="done"
          submitBehavior="blurAndSubmit"
          testID={TestId.Event_RsvpMessageInput}
          value={pendingMessage}
        />
      </DismissKeyboard>
    </RegistrationNavContainer>
  )
}

QuestionStep.shouldShow = async ({event, pendingNewRsvpState}: RegistrationFlowState) =>
  pendingNewRsvpState === RsvpStatus.GOING && !!event.attendeeQuestions
