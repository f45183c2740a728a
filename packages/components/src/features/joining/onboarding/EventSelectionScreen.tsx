import {useContext, useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {ActiveEventContextProvider} from '@/features/events/activeEvent/ActiveEventContextProvider'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import type {EventRecord} from '@/model/events/eventRecords'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import {StepIntro} from '@/ui/flow/StepIntro'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {EventSelectionCard} from './EventSelectionCard'
import {
  NewMemberOnboardingContext,
  type NewMemberOnboardingData,
} from './NewMemberOnboardingContext'
import {NewMemberOnboardingStep} from './NewMemberOnboardingStep'
import {OnboardingNavContainer} from './OnboardingNavContainer'

const noEvents: EventRecord[] = []

export function EventSelectionScreen() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {communityEvents = noEvents} = useContext(NewMemberOnboardingContext)
  const {onNext} = useContext(GandroContext)
  const [marks, setMarks] = useState<Record<string, boolean>>({})

  const toggleMark = (eventId: string) =>
    setMarks(known => ({...known, [eventId]: !known[eventId]}))

  useEffect(() => void WarmUpFunction('events-updateOneRsvp', logger), [logger])

  return (
    <OnboardingNavContainer
      onNext={() => {
        const eventsJoined = Object.values(marks).filter(Boolean).length
        logger.logEvent(AnalyticsEvent.MemberOnboarding_JoinEvents, {eventsJoined})
        void onNext()
      }}
      screen={NewMemberOnboardingStep.EVENTS}
      testIdNext={TestId.NewMember_EventSelection_Next}
    >
      <StepIntro title={t('newMemberOnboardings:joinEvents')}>
        {t('newMemberOnboardings:registerUpcomingEvent')}
      </StepIntro>
      <View style={styles.events}>
        {communityEvents.map(({eventId = ''}, index) => (
          <ActiveEventContextProvider eventId={eventId} key={eventId}>
            <EventSelectionCard
              buttonTestID={`${TestId.NewMember_EventSelection_RegisterButton}-${index + 1}`}
              eventId={eventId}
              onChange={() => toggleMark(eventId)}
              testID={`${TestId.NewMember_EventSelection_Event}-${index + 1}`}
            />
          </ActiveEventContextProvider>
        ))}
      </View>
    </OnboardingNavContainer>
  )
}

EventSelectionScreen.shouldShow = async ({communityEvents = noEvents}: NewMemberOnboardingData) =>
  communityEvents.length > 0

// The cards bring their own space at the sides.
const styles = StyleSheet.create({
  events: {gap: 8, marginHorizontal: -StyleConstants.SPACING},
})
