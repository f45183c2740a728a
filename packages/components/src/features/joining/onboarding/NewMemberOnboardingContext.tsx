import {createContext, type ReactNode, useContext, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {usePrivateInfo} from '@/features/account/privateInfo/usePrivateInfo'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectActiveUserAboutMe,
  selectActiveUserFirstName,
  selectActiveUserGroupSettings,
  selectActiveUserInterests,
  selectActiveUserProfilePhotoUri,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {selectHasZorviMobileApp} from '@/model/auth/userDevicesSelectors'
import {THREAD_TYPE_COMMUNITY} from '@/model/chat/threadTypes'
import {type TopicSummary, useCommunityTopicsQuery} from '@/model/chat/useCommunityTopicsQuery'
import type {EventRecord} from '@/model/events/eventRecords'
import {useCommunityEventsQuery} from '@/model/events/queries/useCommunityEventsQuery'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useWelcomeMessageQuery} from '@/model/groups/welcome/useWelcomeMessageQuery'
import type {WelcomeMessageRecord} from '@/model/groups/welcome/welcomeMessage'
import {canOfferApp} from '@/model/invites/canOfferApp'
import {useContactsPermissions} from '@/model/invites/contacts/useContactsPermissions'
import {useDemo} from '@/ui/demo/DemoContext'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {upcomingEvents} from './upcomingEvents'

export type NewMemberOnboardingData = {
  communityEvents?: EventRecord[]
  communityTopics?: TopicSummary[]
  isLoading: boolean
  showBackgroundStep: boolean
  showDownloadAppScreen: boolean
  showFindYourFriendsStep: boolean
  showPrivateInfoStep: boolean
  showProfileStep: boolean
  userHasCompletedPrivateInfo: boolean
  welcomeMessage?: WelcomeMessageRecord
}

const noSteps = {
  showBackgroundStep: false,
  showDownloadAppScreen: false,
  showFindYourFriendsStep: false,
  showPrivateInfoStep: false,
  showProfileStep: false,
}

/** The data that the steps show, and which steps the member needs. */
export const NewMemberOnboardingContext = createContext<NewMemberOnboardingData>({
  ...noSteps,
  isLoading: true,
  userHasCompletedPrivateInfo: false,
})

const topicTypes = [THREAD_TYPE_COMMUNITY]

/** Ignores later refetches of a failed query, whose loading state would close a flow that has started. */
const isFirstFetch = ({isFetched, isLoading}: {isFetched: boolean; isLoading: boolean}) =>
  isLoading && !isFetched

export function NewMemberOnboardingContextProvider({children}: {children: ReactNode}) {
  const logger = useLoggingService()
  const {isDemo} = useDemo()
  const {E2E_TEST_MODE = false} = useZorviConfig()
  const {matchXs} = useContentDimensions()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  const firstName = useSelector(selectActiveUserFirstName)
  const photoUri = useSelector(selectActiveUserProfilePhotoUri)
  const aboutMe = useSelector(selectActiveUserAboutMe)
  const interests = useSelector(selectActiveUserInterests)
  const hasSettings = useSelector(selectUserSettingsFetched)
  const hasApp = useSelector(selectHasZorviMobileApp)
  const contacts = useContactsPermissions({enabled: true})
  const events = useCommunityEventsQuery({communityId})
  const privateInfo = usePrivateInfo()
  const topics = useCommunityTopicsQuery(communityId, topicTypes, userId)
  const welcomeMessage = useWelcomeMessageQuery(communityId)
  const needsOnlyGreeting =
    useSelector(selectActiveUserGroupSettings)[communityId]?.onboardingRequired === 'greeting'

  const isLoading =
    !communityProfile ||
    !hasSettings ||
    contacts.isPending ||
    privateInfo.isLoading ||
    [events, topics, welcomeMessage].some(isFirstFetch)

  useEffect(() => {
    if (!isLoading) logger.logEvent(AnalyticsEvent.MemberOnboarding_Start)
  }, [isLoading, logger])

  const steps = {
    communityEvents: events.data && upcomingEvents(events.data.pages),
    communityTopics: topics.data,
    showBackgroundStep: !aboutMe || !interests,
    showDownloadAppScreen: canOfferApp && !hasApp && matchXs && !isDemo,
    showFindYourFriendsStep: E2E_TEST_MODE || contacts.isMissing,
    showPrivateInfoStep: !privateInfo.userHasCompletedPrivateInfo && !isDemo,
    showProfileStep: !firstName || !photoUri,
  }
  const data: NewMemberOnboardingData = {
    ...(needsOnlyGreeting ? noSteps : steps),
    isLoading,
    userHasCompletedPrivateInfo: privateInfo.userHasCompletedPrivateInfo,
    welcomeMessage: welcomeMessage.data ?? undefined,
  }
  return <NewMemberOnboardingContext value={data}>{children}</NewMemberOnboardingContext>
}
