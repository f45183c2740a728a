import {useQueryClient} from '@tanstack/react-query'
import {useCallback, useEffect} from 'react'
import {StyleSheet, Text, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {titleCase} from '@/translations/textHelpers'
import {useTranslation} from '@/translations/useTranslation'
import {CloseButton} from '@/ui/buttons/CloseButton'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {Confetti} from '@/ui/overlays/Confetti'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useNewGroupFlowState} from './NewGroupFlowContext'

/** The end of the flow, with a button that opens the new group. */
export function NewGroupCreated() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const queryClient = useQueryClient()
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const {bottom, top} = useSafeAreaInsets()
  const [{communityId, communityName, communityPhotoUri}] = useNewGroupFlowState()
  // Until the membership has arrived, the link would open the group's public page.
  const isMember = useSelector(selectActiveUserCommunityIds).includes(communityId)

  useEffect(() => {
    logger.logEvent(AnalyticsEvent.NewGroup_Complete, {
      communityId,
      communityName,
      communityPhotoUri,
    })
  }, [communityId, communityName, communityPhotoUri, logger])

  const goHome = useCallback(() => navigation.goToDeepLink(ZorviLinks.Home()), [navigation])
  useEffect(() => {
    if (communityId) return undefined
    const timer = setTimeout(goHome, 1000)
    return () => clearTimeout(timer)
  }, [communityId, goHome])

  const showGroup = () => {
    logger.logEvent(AnalyticsEvent.NewGroup_ShowGroupScreen, {communityId})
    navigation.goToDeepLink(ZorviLinks.GroupSettings(communityId))
    setTimeout(
      () => void queryClient.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)}),
      5000,
    )
  }

  return (
    <View style={[styles.screen, {paddingBottom: bottom, paddingTop: top}]}>
      <View style={styles.content}>
        <Text allowFontScaling={false} aria-hidden style={TextStyles.h1}>
          🎉
        </Text>
        <Text role="heading" style={[TextStyles.h4, TextStyles.center]}>
          {t('shared:congrats')}
        </Text>
        <ZorviTypography align="center">{t('newGroup:yourGroupHasBeenCreated')}</ZorviTypography>
        <NewZorviButton
          busy={!isMember}
          label={titleCase(t('newGroup:showMeMyGroup'))}
          onPress={showGroup}
          size="large"
          testID={TestId.NewGroup_ShowGroupScreen}
        />
      </View>
      <Confetti visible={!ANIMATIONS_DISABLED} />
      {/* Without a connection the membership doesn't arrive, so the screen can be closed. */}
      {!isMember && <MobileHeader left={<CloseButton onPress={goHome} />} transparent />}
    </View>
  )
}

const styles = StyleSheet.create({
  content: {
    alignItems: 'center',
    flex: 1,
    gap: StyleConstants.SPACING,
    justifyContent: 'center',
    padding: StyleConstants.SPACING,
  },
  screen: {flex: 1},
})
