import CalendarSync from 'lucide-react-native/icons/calendar-sync'
import User from 'lucide-react-native/icons/user'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useUserInteractions} from '@/model/analytics/userEventsSelectors'
import {selectActiveUserCreationTimestamp} from '@/model/auth/settings/userSettingsSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviSelect} from '@/ui/choices/NewZorviSelect'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {EventForm} from '../eventForm'
import {readWholeNumber} from '../readWholeNumber'

const maxQuestionLength = 120

const questionsFeature = 'Events_Edit_RegistrationQuestionsToggled'
/** Users who signed up later don't see the "New" badge. */
const questionsLaunchedAt = Date.UTC(2023, 3, 13, 9, 42, 25)

const useAreQuestionsNew = () => {
  const {loaded, userInteractions} = useUserInteractions()
  const createdAt = useSelector(selectActiveUserCreationTimestamp)
  return loaded && !userInteractions[questionsFeature] && createdAt < questionsLaunchedAt
}

export function EditEventRepeat({
  onChange,
  value,
}: {
  onChange: (weeks: number) => void
  value: number
}) {
  const {t} = useTranslation()
  return (
    <View style={styles.field}>
      <SwitchControl
        description={t('events:repeatEvent')}
        onValue={isOn => onChange(isOn ? 1 : 0)}
        testID="EditEvent_Repeat"
        title={t('events:recurring')}
        value={value > 0}
      />
      {value > 0 && (
        <NewZorviSelect
          onChange={weeks => onChange(Number(weeks))}
          options={[
            {Icon: CalendarSync, label: t('events:weekly'), value: '1'},
            {Icon: CalendarSync, label: t('events:everyOtherWeek'), value: '2'},
          ]}
          title={t('events:recurring')}
          value={String(value)}
        />
      )}
    </View>
  )
}

export function EditEventAttendeeQuestions({
  eventId,
  onChange,
  value,
}: {
  eventId: string
  onChange: (question: EventForm['question']) => void
  value: EventForm['question']
}) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const areQuestionsNew = useAreQuestionsNew()
  const {t} = useTranslation()
  const {isOn, text} = value
  const toggle = (isAsked: boolean) => {
    void dispatch(IncrementUserInteraction(questionsFeature))
    if (isAsked) logger.logEvent(AnalyticsEvent.Events_Edit_AttendeeQuestions_ToggleOn, {eventId})
    onChange({isOn: isAsked, text})
  }
  return (
    <View style={styles.field}>
      <SwitchControl
        badge={areQuestionsNew ? t('shared:new') : undefined}
        description={t('events:attendeeQuestionsSubtitle')}
        onValue={toggle}
        testID={
          isOn
            ? TestId.EditEvent_AttendeeQuestions_ToggleOff
            : TestId.EditEvent_AttendeeQuestions_ToggleOn
        }
        title={t('events:attendeeQuestionsTitle')}
        value={isOn}
      />
      {isOn && (
        <>
          <NewZorviTextInput
            accessibilityLabel={t('events:attendeeQuestionsTitle')}
            maxLength={maxQuestionLength}
            multiline
            onChangeText={question => onChange({isOn: question !== '', text: question})}
            placeholder={t('events:attendeeQuestionsPlaceholder')}
            testID="EditEvent_AttendeeQuestion"
            value={text}
          />
          <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
            {t('events:attendeeQuestionsExample')}
          </ZorviTypography>
        </>
      )}
    </View>
  )
}

export function EditEventWaitlist({
  onChange,
  value,
}: {
  onChange: (sizeLimit: number | null) => void
  value: number | null
}) {
  const {t} = useTranslation()
  const [isOpen, setIsOpen] = useState(Boolean(value))
  const toggle = (isOn: boolean) => {
    setIsOpen(isOn)
    if (!isOn) onChange(null)
  }
  const isOn = isOpen || Boolean(value)
  return (
    <View style={styles.field}>
      <SwitchControl
        description={t('events:limitSize')}
        onValue={toggle}
        testID={
          isOn ? TestId.EditEvent_Restrictions_ToggleOff : TestId.EditEvent_Restrictions_ToggleOn
        }
        title={t('events:waitlist')}
        value={isOn}
      />
      {isOn && (
        <>
          <ZorviTypography aria-hidden style={styles.title} variant="body1-medium">
            {t('events:sizeLimit')}
          </ZorviTypography>
          <NewZorviTextInput
            LeftIcon={User}
            aria-label={t('events:sizeLimit')}
            inputMode="numeric"
            maxLength={3}
            onChangeText={text => onChange(readWholeNumber(text) || null)}
            placeholder={t('events:sizeLimitPlaceholder')}
            testID="EditEvent_SizeLimit"
            value={value ? String(value) : ''}
          />
          <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
            {t('events:sizeLimitDescription')}
          </ZorviTypography>
        </>
      )}
    </View>
  )
}

const styles = StyleSheet.create({field: {gap: 8}, title: {textTransform: 'capitalize'}})
