import {StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {CommunityMembers} from '@/model/groups/communityRecords'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {lineTouchTarget} from '@/ui/look/touchTarget'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {HorizontalMembersList} from '../rows/HorizontalMembersList'
import {LeaderBoardZeroState} from './LeaderBoardZeroState'
import {getScore} from './ranking'

type LeaderBoardSectionProps = {
  allCommunityMembers: CommunityMembers
  /** Highest score first. */
  attendanceLeaderboardUserIds: readonly string[]
  communityId: string
  /** Whether the user may see how often other members attend events. */
  hasCheckInPermission: boolean
}

/** The members with the most check-ins this month. */
export function LeaderBoardSection({
  allCommunityMembers,
  attendanceLeaderboardUserIds,
  communityId,
  hasCheckInPermission,
}: LeaderBoardSectionProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const showAll = () => {
    logger.logEvent(AnalyticsEvent.CheckInLeaderboard_ViewAll_Clicked)
    navigation.goToDeepLink(ZorviLinks.Members_CheckinLeaderboard(communityId))
  }
  return (
    <View>
      <View style={styles.header}>
        <View style={styles.titles}>
          <ZorviTypography color={NewPalette.grey[990]} role="heading" variant="title2-semibold">
            {t('members:eventsLeaderboardTitle')}
          </ZorviTypography>
          <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
            {t('members:topAttendeesThisMonth')}
          </ZorviTypography>
        </View>
        {hasCheckInPermission && (
          <ZorviTypography
            color={NewPalette.secondary.base}
            onPress={showAll}
            role="link"
            style={lineTouchTarget}
            variant="body1-medium"
          >
            {t('shared:viewAll')}
          </ZorviTypography>
        )}
      </View>
      <Spacer />
      {attendanceLeaderboardUserIds.length === 0 ? (
        <LeaderBoardZeroState flexDirection="row" />
      ) : (
        <HorizontalMembersList
          badge={userId => (
            <ZorviTypography color={NewPalette.primary.base} variant="title2-semibold">
              {getScore(allCommunityMembers[userId] ?? {}, 'month')}
            </ZorviTypography>
          )}
          badgePosition="bottom"
          bucketName="attendanceLeaderboard"
          communityId={communityId}
          loggingContext="members"
          userIds={attendanceLeaderboardUserIds}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  header: {
    alignItems: 'flex-start',
    flexDirection: 'row',
    gap: StyleConstants.SPACING,
    paddingHorizontal: StyleConstants.SPACING,
  },
  titles: {flex: 1},
})
