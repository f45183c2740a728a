import {useContext, useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {refusalKey} from '@/model/data/calls/refusals'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {joinMessageAndNote, longestRsvpMessage} from '@/model/events/eventRecords'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {joinLines} from '@/model/registration/registrationRules'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {FlowTopNav} from '@/ui/flow/FlowTopNav'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {
  useDismissOverlay,
  useIfStillOpen,
  useMarkSending,
} from '@/ui/overlays/layers/sendingOverlay'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type RsvpMessageDialogProps = {onDismiss: () => void; visible: boolean}

/** Edits the user's answer to the hosts' question, and their private note to the hosts. */
export function RsvpMessageDialog({onDismiss, visible}: RsvpMessageDialogProps) {
  const [{event, eventAttendance}] = useContext(ActiveEventContext)
  const userId = useSelector(selectActiveUserId)
  const {message, note} = eventAttendance?.[userId] ?? {}
  // If the user has only written a note, the dialog edits the note instead of asking the question, whose
  // answer is public.
  const currentQuestion =
    (!note || message) && event?.attendeeQuestions ? event.attendeeQuestions : ''
  const [question, setQuestion] = useState(currentQuestion)
  // Frozen while the dialog is open: the text must not become a public answer if the hosts add a question.
  if (!visible && question !== currentQuestion) setQuestion(currentQuestion)
  return (
    <NativeModal onDismiss={onDismiss} presentationStyle="fullScreen" visible={visible}>
      <MessageTopNav question={question} />
      {visible && <MessageForm onDismiss={onDismiss} question={question} />}
    </NativeModal>
  )
}

function MessageTopNav({question}: {question: string}) {
  const [{event}] = useContext(ActiveEventContext)
  const dismiss = useDismissOverlay()
  const {t} = useTranslation()
  return (
    <FlowTopNav
      backButton={false}
      entityImageUrl={event?.image}
      entityName={event?.name}
      onDismiss={dismiss}
      title={t(question ? 'events:rsvpQuestion' : 'eventAttendances:addNoteToRsvp')}
    />
  )
}

function MessageForm({onDismiss, question}: {onDismiss: () => void; question: string}) {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const [{event, eventAttendance, eventId}] = useContext(ActiveEventContext)
  const userId = useSelector(selectActiveUserId)
  const {t} = useTranslation()
  const [isBusy, setIsBusy] = useState(false)
  useMarkSending(isBusy)
  const closeIfOpen = useIfStillOpen(onDismiss)
  const [barHeight, setBarHeight] = useState(0)
  const {message: answer = '', note = ''} = eventAttendance?.[userId] ?? {}
  // If the question was removed, the earlier answer is edited as part of the private note.
  const [earlierText] = useState(question ? answer : joinMessageAndNote({message: answer, note}))
  const [text, setText] = useState(earlierText)
  const [earlierNote] = useState(question ? note : '')
  const [noteText, setNoteText] = useState(earlierNote)
  const placeholder = t(question ? 'events:rsvpQuestionPlaceholder' : 'events:rsvpNotePlaceholder')
  useEffect(() => void WarmUpFunction('events-updateRsvpMessage', logger), [logger])

  const save = async () => {
    if (!event) return
    const message = joinLines(text)
    const newNote = joinLines(noteText)
    setIsBusy(true)
    setText(message)
    setNoteText(newNote)
    logger.logEvent(AnalyticsEvent.Event_EditNote_Save)
    try {
      if (earlierNote) {
        await EventsFirebase.UpdateRsvpMessage({eventId, isNote: true, message: newNote})
      }
      await EventsFirebase.UpdateRsvpMessage({eventId, isNote: question === '', message})
      closeIfOpen()
    } catch (error) {
      logger.logError(error, 'saving rsvp note', {eventId})
      showSnackbar({text: t(refusalKey(error) ?? 'shared:genericError'), variant: 'danger'})
    }
    setIsBusy(false)
  }
  return (
    <View style={styles.body}>
      <LeaveGuard
        hasUnsavedChanges={!isBusy && (text !== earlierText || noteText !== earlierNote)}
        isSaving={false}
      />
      <ZorviScrollView
        contentContainerStyle={[styles.form, {paddingBottom: 24 + barHeight}]}
        keyboardOffset={barHeight + StyleConstants.SPACING}
        keyboardShouldPersistTaps="handled"
      >
        {question !== '' && (
          <View style={styles.question}>
            <ZorviTypography variant="body1-semibold">
              {t('events:questionFromHost')}
            </ZorviTypography>
            <ZorviTypography variant="body2-regular">
              {t('events:questionFromHostBody')}
            </ZorviTypography>
            <ZorviTypography role="heading" variant="title2-semibold">
              {question}
            </ZorviTypography>
          </View>
        )}
        <NewZorviTextInput
          accessibilityLabel={question || placeholder}
          autoFocus
          editable={!isBusy}
          maxLength={longestRsvpMessage}
          multiline
          onChangeText={setText}
          placeholder={placeholder}
          returnKeyType="done"
          submitBehavior="blurAndSubmit"
          testID={TestId.Event_RsvpMessageInput}
          value={text}
        />
        {earlierNote !== '' && (
          <NewZorviTextInput
            editable={!isBusy}
            label={t('events:rsvpNotePlaceholder')}
            maxLength={longestRsvpMessage}
            multiline
            onChangeText={setNoteText}
            returnKeyType="done"
            submitBehavior="blurAndSubmit"
            value={noteText}
          />
        )}
      </ZorviScrollView>
      <StickyBottomView onLayout={({nativeEvent}) => setBarHeight(nativeEvent.layout.height)}>
        <View style={styles.bar}>
          <NewZorviButton
            busy={isBusy}
            label={t('shared:save')}
            onPress={() => void save()}
            size="large"
            testID={TestId.Event_RsvpMessageSave}
            width="100%"
          />
        </View>
      </StickyBottomView>
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {padding: StyleConstants.SPACING},
  body: {flex: 1},
  // Same width as the bar with the button.
  form: {
    alignSelf: 'center',
    gap: 24,
    maxWidth: StyleConstants.BREAKPOINT_XS,
    padding: 24,
    width: '100%',
  },
  question: {gap: StyleConstants.SPACING / 2},
})
