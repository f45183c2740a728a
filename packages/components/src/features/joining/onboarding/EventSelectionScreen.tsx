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
  const [selection, setSelection] = useState<Record<string, boolean>>({})

  const toggle = (eventId: string) =>
    setSelection(current => ({...current, [eventId]: !current[eventId]}))

  useEffect(() => void WarmUpFunction('events-updateOneRsvp', logger), [logger])

  return (
    <OnboardingNavContainer
      onNext={() => {
        const eventsJoined = Object.values(selection).filter(Boolean).length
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
              onChange={() => toggle(eventId)}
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

// Offsets the cards' own side margins.
const styles = StyleSheet.create({
  events: {gap: 8, marginHorizontal: -StyleConstants.SPACING},
})
