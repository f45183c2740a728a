import {useContext, useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {getAbbreviatedLastActivityString} from '@/model/chat/chatTimes'
import {FirebaseJoinConversation, FirebaseLeaveConversation} from '@/model/chat/participation'
import {THREAD_TYPE_COMMUNITY} from '@/model/chat/threadTypes'
import type {TopicSummary} from '@/model/chat/useCommunityTopicsQuery'
import {selectActiveCommunityProfile} from '@/model/groups/communitiesSelectors'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import {StepIntro} from '@/ui/flow/StepIntro'
import {NewPalette} from '@/ui/look/palette'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {
  NewMemberOnboardingContext,
  type NewMemberOnboardingData,
} from './NewMemberOnboardingContext'
import {NewMemberOnboardingStep} from './NewMemberOnboardingStep'
import {OnboardingNavContainer} from './OnboardingNavContainer'
import {buildTopicSelection, threeMonthsBefore, type TopicSelectionEntry} from './topicSelection'
import {ZorviSelectionCard} from './ZorviSelectionCard'

const noTopics: TopicSummary[] = []

/** The user's choices are stored separately, so they stay when the topics update. */
const useTopicSelection = () => {
  const {communityTopics = noTopics} = useContext(NewMemberOnboardingContext)
  const [openedAt] = useState(() => Date.now())
  const [choices, setChoices] = useState<Record<string, boolean>>({})
  // The user can go back and change the selection after it was saved.
  const [saved, setSaved] = useState<Record<string, boolean>>({})
  const entries = buildTopicSelection(communityTopics, threeMonthsBefore(openedAt)).map(entry => ({
    ...entry,
    checked: choices[entry.topic.threadId] ?? entry.checked,
    joined: saved[entry.topic.threadId] ?? entry.joined,
  }))
  const toggle = ({checked, topic}: TopicSelectionEntry) =>
    setChoices({...choices, [topic.threadId]: !checked})
  const markSaved = () =>
    setSaved(Object.fromEntries(entries.map(({checked, topic}) => [topic.threadId, checked])))
  return {entries, markSaved, openedAt, toggle}
}

export function TopicsSelectionScreen() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {onNext} = useContext(GandroContext)
  const userId = useSelector(selectActiveUserId)
  const {communityId = ''} = useSelector(selectActiveCommunityProfile)
  const {entries, markSaved, openedAt, toggle} = useTopicSelection()
  const [isSaving, setIsSaving] = useState(false)
  const showSnackbar = useShowSnackbar()

  const joinAndLeave = async () => {
    setIsSaving(true)
    const threadType = THREAD_TYPE_COMMUNITY
    const joining = entries.filter(({checked, joined}) => checked && !joined)
    const leaving = entries.filter(({checked, joined}) => !checked && joined)
    try {
      if (communityId) {
        await Promise.all([
          ...joining.map(({topic: {threadId}}) =>
            FirebaseJoinConversation(userId, communityId, threadId, threadType),
          ),
          ...leaving.map(({topic: {threadId}}) =>
            FirebaseLeaveConversation({communityId, logger, threadId, threadType, userId}),
          ),
        ])
        markSaved()
      }
      logger.logEvent(AnalyticsEvent.MemberOnboarding_UpdateTopics, {
        topicsJoined: joining.length,
        topicsLeft: leaving.length,
        topicsTotal: entries.filter(({checked}) => checked).length,
      })
    } catch (error) {
      logger.logError(error, 'cant join/leave topic in member onboarding')
      showSnackbar({text: t('newMemberOnboardings:topicsFailed'), variant: 'danger'})
    }
    await onNext()
    setIsSaving(false)
  }

  return (
    <OnboardingNavContainer
      busy={isSaving}
      onNext={() => void joinAndLeave()}
      screen={NewMemberOnboardingStep.TOPICS}
      testIdNext={TestId.NewMember_TopicsSelection_Next}
    >
      <StepIntro title={t('newMemberOnboardings:joinTopicsTitle')}>
        {t('newMemberOnboardings:joinTopicsBody')}
      </StepIntro>
      {entries.map((entry, index) => (
        <TopicCard
          entry={entry}
          key={entry.topic.threadId}
          now={openedAt}
          onPress={() => toggle(entry)}
          testID={`${TestId.NewMember_TopicsSelection_Topic}-${index + 1}`}
        />
      ))}
    </OnboardingNavContainer>
  )
}

TopicsSelectionScreen.shouldShow = async ({communityTopics = noTopics}: NewMemberOnboardingData) =>
  communityTopics.length > 0

type TopicCardProps = {
  entry: TopicSelectionEntry
  now: number
  onPress: () => void
  testID: string
}

function TopicCard({entry: {checked, topic}, now, onPress, testID}: TopicCardProps) {
  const {t} = useTranslation()
  const {creationTimestamp = 0, heroImageUrl, lastMessageAt, memberCount, name = '', notes} = topic
  const lastActive = getAbbreviatedLastActivityString(now, lastMessageAt || creationTimestamp)
  return (
    <ZorviSelectionCard
      checked={checked}
      image={heroImageUrl}
      onPress={onPress}
      subtitle={memberCount ? t('shared:memberCount', {count: memberCount}) : ''}
      testID={testID}
      title={name}
    >
      {(notes || lastActive) && (
        <>
          {notes ? <ZorviTypography variant="body2-regular">{notes}</ZorviTypography> : null}
          {lastActive ? (
            <ZorviTypography variant="body2-regular">
              <TranslatedMarkup
                components={{
                  highlight: (
                    <ZorviTypography color={NewPalette.secondary.base} variant="body2-regular" />
                  ),
                }}
                i18nKey="newMemberOnboardings:lastActive"
                values={{lastActive}}
              />
            </ZorviTypography>
          ) : null}
        </>
      )}
    </ZorviSelectionCard>
  )
}
