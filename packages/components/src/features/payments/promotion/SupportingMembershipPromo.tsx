import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementCommunityInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  type CommunitiesRootState,
  selectAllCommunityProfiles,
  selectCommunityMembersForCommunityId,
  selectCommunityMetadata,
} from '@/model/groups/communitiesSelectors'
import {CommunityProfileUtils} from '@/model/payments/CommunityProfileUtils'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {isJapanese} from '@/translations/isJapanese'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {Avatar} from '@/ui/people/Avatar'
import {useUserProfile} from '@/ui/people/useUserProfile'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** The interaction that counts how often the user dismissed the promotion or continued to the plans. */
export const dismissalCounter = 'SupportingMembership_Dismiss'

type SupportingMembershipPromoProps = {
  communityId: string
  onDismiss: () => void
  onStartMembership: (context: string) => void
}

/** A leader's message that asks for support, with a button that opens the plans. */
export function SupportingMembershipPromo({
  communityId,
  onDismiss,
  onStartMembership,
}: SupportingMembershipPromoProps) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {t} = useTranslation()
  const profile = useSelector(
    (state: CommunitiesRootState) => selectAllCommunityProfiles(state)[communityId] ?? noProfile,
  )
  const {communityName = '', leaderMessage} = profile
  // During a free trial, the sheet must not call a membership optional that is required afterwards.
  const isRequired = CommunityProfileUtils.HasRequiredMembership(profile)
  const message = isRequired
    ? t('memberships:duesWhyRequired')
    : (leaderMessage?.body ?? t('memberships:defaultLeaderMessage'))

  const showPlans = () => {
    logger.logEvent(AnalyticsEvent.SupportingMembership_PromoProceed)
    void dispatch(IncrementCommunityInteraction(communityId, dismissalCounter))
    onStartMembership('supportingMembershipPromo')
  }
  return (
    <View style={styles.card}>
      <Author communityId={communityId} userId={leaderMessage?.authorId} />
      <HorizontalSeparator />
      <ZorviTypography align="center" role="heading" variant="title2-semibold">
        {isRequired
          ? t('paywall:startMembership')
          : t('supportingMemberships:supportCommunity', {communityName})}
      </ZorviTypography>
      {message !== '' && (
        <ZorviTypography testID={TestId.SupportingMembershipPromo_LeaderMessage}>
          {message}
        </ZorviTypography>
      )}
      <NewZorviButton
        label={t('supportingMemberships:seeMembershipOptions')}
        onPress={showPlans}
        size="large"
        style={styles.button}
        testID={TestId.SupportingMembershipPromo_SeeOptions}
      />
      <ZorviTypography color={NewPalette.grey[500]} variant="caption-regular">
        {t('supportingMemberships:cancelAnytime')}
      </ZorviTypography>
      <ZorviTypography
        onPress={onDismiss}
        style={styles.link}
        testID={TestId.SupportingMembershipPromo_Dismiss}
      >
        {t(isRequired ? 'shared:notNow' : 'supportingMemberships:continueFree')}
      </ZorviTypography>
    </View>
  )
}

const noProfile = {communityName: '', leaderMessage: undefined}

/** The message's author, or the group's owner, or a leader for users who can't read the owner. */
function Author({communityId, userId}: {communityId: string; userId?: string}) {
  const ownerId = useSelector(
    (state: CommunitiesRootState) => selectCommunityMetadata(state)[communityId]?.ownerId,
  )
  const leaderId = useSelector((state: CommunitiesRootState) => {
    const leaders = selectAllCommunityProfiles(state)[communityId]?.leadUserIds ?? {}
    return Object.keys(leaders).find(id => leaders[id])
  })
  const authorId = userId || ownerId || leaderId || ''
  const title = useSelector(
    (state: CommunitiesRootState) =>
      selectCommunityMembersForCommunityId(state, communityId)[authorId]?.title,
  )
  const fullName = useUserProfile(authorId)?.fullName
  return (
    <>
      <Avatar fetchUserProfile={false} size={64} userId={authorId} />
      <ZorviTypography align="center" variant="body1-medium">
        {[fullName, title].filter(Boolean).join(isJapanese() ? ' / ' : ', ')}
      </ZorviTypography>
    </>
  )
}

const styles = StyleSheet.create({
  button: {width: '100%'},
  card: {
    alignItems: 'center',
    backgroundColor: NewPalette.bg,
    borderRadius: StyleConstants.EXTRA_ROUNDNESS,
    gap: StyleConstants.SPACING,
    padding: StyleConstants.SPACING,
  },
  link: {padding: 8, textDecorationLine: 'underline'},
})
