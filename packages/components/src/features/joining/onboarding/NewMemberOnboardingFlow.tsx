import {useContext, useState} from 'react'
import {type LayoutRectangle, StyleSheet, View} from 'react-native'
import {SafeAreaInsetsContext, useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {GandroContainer} from '@/ui/flow/GandroContainer'
import {GandroStep} from '@/ui/flow/GandroStep'
import {SpaceBelowContext} from '@/ui/keyboard/SpaceBelowContext'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {AddBackgroundScreen} from './AddBackgroundScreen'
import {CompletionScreen} from './CompletionScreen'
import {DownloadAppScreen} from './DownloadAppScreen'
import {EventSelectionScreen} from './EventSelectionScreen'
import {FindYourFriendsScreen} from './FindYourFriendsScreen'
import {LeaderWelcomeScreen} from './LeaderWelcomeScreen'
import {
  NewMemberOnboardingContext,
  NewMemberOnboardingContextProvider,
} from './NewMemberOnboardingContext'
import {NewMemberOnboardingStep} from './NewMemberOnboardingStep'
import {PrivateInfoScreen} from './PrivateInfoScreen'
import {StartWithYouScreen} from './StartWithYouScreen'
import {TopicsSelectionScreen} from './TopicsSelectionScreen'

export function NewMemberOnboardingFlow() {
  const {communityId} = useContext(CommunityContext)
  // The key restarts the flow when the group changes.
  return (
    <NewMemberOnboardingContextProvider key={communityId}>
      <OnboardingSteps />
    </NewMemberOnboardingContextProvider>
  )
}

const keepPosition = {resetFlow: false}
// The card is already inside the safe area, so its content needs no insets.
const noInsets = {bottom: 0, left: 0, right: 0, top: 0}

function OnboardingSteps() {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {bottom, top} = useSafeAreaInsets()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const {communityId} = useContext(CommunityContext)
  const data = useContext(NewMemberOnboardingContext)
  const userId = useSelector(selectActiveUserId)

  // Removing `onboardingRequired` replaces this screen with the group's tabs.
  const completeOnboarding = async () => {
    try {
      const path = databasePath`/userSettings/${userId}/groupSettings/${communityId}/onboardingRequired`
      await writeWhileConnected(() => FirebaseDatabase().ref(path).set(null))
      logger.logEvent(AnalyticsEvent.MemberOnboarding_Complete)
    } catch (error) {
      logger.logError(error, 'failed to remove onboarding requirement', {communityId})
      showSnackbar({text: t('shared:genericError'), variant: 'danger'})
    }
  }

  const [height, setHeight] = useState(0)
  const [card, setCard] = useState<LayoutRectangle>()
  const spaceBelow = card ? height - card.y - card.height : 0

  if (data.isLoading) return <LoadingScreen />
  return (
    <View
      onLayout={({nativeEvent}) => setHeight(nativeEvent.layout.height)}
      style={[
        styles.screen,
        {paddingBottom: StyleConstants.SPACING + bottom, paddingTop: StyleConstants.SPACING + top},
      ]}
    >
      <ZorviCard onLayout={({nativeEvent}) => setCard(nativeEvent.layout)} style={styles.card}>
        <SafeAreaInsetsContext value={noInsets}>
          <SpaceBelowContext value={spaceBelow}>
            <GandroContainer
              context="newMemberOnboarding"
              contextData={data}
              dismissBehavior={keepPosition}
              onComplete={completeOnboarding}
              onDismiss={isCompleted => {
                if (!isCompleted) navigation.openDrawer()
              }}
              testID={TestId.NewMember_Screen}
            >
              <GandroStep
                component={LeaderWelcomeScreen}
                screenName={NewMemberOnboardingStep.WELCOME}
              />
              <GandroStep
                component={StartWithYouScreen}
                screenName={NewMemberOnboardingStep.PROFILE}
              />
              <GandroStep
                component={AddBackgroundScreen}
                screenName={NewMemberOnboardingStep.BACKGROUND}
              />
              <GandroStep
                component={PrivateInfoScreen}
                screenName={NewMemberOnboardingStep.PRIVATE_INFO}
              />
              <GandroStep
                component={FindYourFriendsScreen}
                screenName={NewMemberOnboardingStep.FIND_YOUR_FRIENDS}
              />
              <GandroStep
                component={TopicsSelectionScreen}
                screenName={NewMemberOnboardingStep.TOPICS}
              />
              <GandroStep
                component={EventSelectionScreen}
                screenName={NewMemberOnboardingStep.EVENTS}
              />
              <GandroStep
                component={DownloadAppScreen}
                screenName={NewMemberOnboardingStep.DOWNLOAD_APP}
              />
              <GandroStep
                component={CompletionScreen}
                screenName={NewMemberOnboardingStep.COMPLETE}
              />
            </GandroContainer>
          </SpaceBelowContext>
        </SafeAreaInsetsContext>
      </ZorviCard>
    </View>
  )
}

const styles = StyleSheet.create({
  card: {
    flexGrow: 1,
    flexShrink: 1,
    maxHeight: 800,
    maxWidth: 500,
    overflow: 'hidden',
    width: '100%',
  },
  screen: {
    alignItems: 'center',
    flex: 1,
    justifyContent: 'center',
    paddingHorizontal: StyleConstants.SPACING,
  },
})
