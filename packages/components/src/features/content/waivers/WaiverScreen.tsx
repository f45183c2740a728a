import Menu from 'lucide-react-native/icons/menu'
import {useEffect} from 'react'
import {View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {useLeaveGroup} from '@/features/groups/useLeaveGroup'
import {useSuccessorNote} from '@/features/groups/useSuccessorNote'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveCommunityProfile} from '@/model/groups/communitiesSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {CloseButton} from '@/ui/buttons/CloseButton'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {NewPalette} from '@/ui/look/palette'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {MarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {TestId} from '@/ui/testIds/TestId'
import {Waiver} from './Waiver'
import {useWaiver, WaiverContextProvider, WaiverUiState} from './WaiverContext'

/** Replaces a group's tabs until the user has signed the waiver. */
export function WaiverScreen() {
  return (
    <WaiverContextProvider communityProfile={useSelector(selectActiveCommunityProfile)}>
      <MemberWaiver />
    </WaiverContextProvider>
  )
}

function MemberWaiver() {
  const {bottom} = useSafeAreaInsets()
  const navigation = useZorviNavigation()
  const {setUiState, title} = useWaiver()
  const {t} = useTranslation()
  return (
    <View style={[SharedStyles.screenContainer, {paddingBottom: bottom}]}>
      <MobileHeader
        left={
          <CloseButton
            onPress={() => setUiState(WaiverUiState.CANCEL_START)}
            testID={TestId.Waiver_Cancel}
          />
        }
        right={
          // Lets users open their other groups without signing or leaving.
          <SimpleIconButton
            Icon={Menu}
            accessibilityLabel={t('groupDiscovery:myGroups')}
            onPress={() => navigation.openDrawer()}
            size={28}
            testID="drawer-button"
          />
        }
        title={title ?? `${t('shared:loading')}...`}
        underline
      />
      <ZorviContainer maxWidth="xs">
        <Waiver />
      </ZorviContainer>
      <LeaveGroupDialog />
    </View>
  )
}

function LeaveGroupDialog() {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {communityProfile, setUiState, title, uiState} = useWaiver()
  const {t} = useTranslation()
  const isOpen = uiState === WaiverUiState.CANCEL_START
  useEffect(() => {
    if (isOpen) logger.logEvent(AnalyticsEvent.ESIGN_CANCEL)
  }, [isOpen, logger])
  const stay = () => setUiState(WaiverUiState.IDLE)
  const {isLeaving, leave, cancelNavigation} = useLeaveGroup({
    communityId: communityProfile?.communityId ?? '',
    onLeft: () => {
      stay()
      navigation.goToMarketplaceBrowse()
      navigation.openDrawer()
    },
    promptForFeedback: false,
  })
  const successor = useSuccessorNote(communityProfile?.communityId ?? '')
  const question = t('waiverCollections:refuseBody', {
    document: title ?? t('waiverCollections:waiver'),
    name: communityProfile?.communityName || t('waiverCollections:thisGroup'),
  })
  return (
    <NewZorviDialog
      actions={null}
      body={[question, successor].filter(Boolean).join('\n\n')}
      onDismiss={() => {
        cancelNavigation()
        stay()
      }}
      title={t('groupDiscovery:areYouLeaving')}
      visible={isOpen}
    >
      <MarkSending isSending={isLeaving} />
      <NewZorviButton
        disabled={isLeaving}
        label={t('waiverCollections:stay')}
        mode="text"
        onPress={stay}
        size="medium"
      />
      <NewZorviButton
        busy={isLeaving}
        color={NewPalette.error.base}
        label={t('groupDiscovery:leave')}
        onPress={() => void leave()}
        size="medium"
        testID={TestId.Waiver_LeaveGroup}
      />
    </NewZorviDialog>
  )
}
