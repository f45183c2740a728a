import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {describeAge} from '@/features/payments/describeAge'
import {type GroupMetricEvent, GroupMetricEventType} from '@/model/admin/metrics/GroupMetricEvent'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {selectPayerName} from '@/model/members/memberNames'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {RootState} from '@/model/store/RootState'
import {useClock} from '@/model/time/useClock'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {Avatar} from '@/ui/people/Avatar'
import {useDeletedAccountName} from '@/ui/people/useDeletedAccountName'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {GroupMetricEventTypeAsString} from './eventTitles'

const dimmedTypes = new Set<string>([
  GroupMetricEventType.PAID_MEMBERSHIP_CANCELED_BY_USER,
  GroupMetricEventType.PAID_MEMBERSHIP_ENDED,
  GroupMetricEventType.PAID_MEMBERSHIP_PAST_DUE,
])

export const GetColorForType = (type = '') =>
  dimmedTypes.has(type) ? NewPalette.grey[500] : NewPalette.fg

/** A membership change or an event payment of a user. */
export function RecentActivityRow({event}: {event: GroupMetricEvent}) {
  const {timestamp = 0, type, userId = ''} = event
  const communityId = useSelector(selectActiveCommunityId)
  const logger = useLoggingService()
  const deletedAccountName = useDeletedAccountName(userId)
  const name =
    useSelector((state: RootState) => selectPayerName(state, userId)) || deletedAccountName
  const navigation = useZorviNavigation()
  const age = useClock(now => describeAge(now, timestamp))
  if (!userId) return null
  const title = GroupMetricEventTypeAsString(type)
  const openProfile = () => {
    logger.logEvent(AnalyticsEvent.MEMBER_PROFILE_TAPPED, {context: 'paidMembersDashboard'})
    navigation.goToUserProfile({contextCommunityId: communityId, userId})
  }
  return (
    <FadingPressable onPress={openProfile} role="button" style={styles.row}>
      <Avatar size={40} userId={userId} />
      <View style={styles.texts}>
        {title ? (
          <ZorviTypography color={GetColorForType(type)} variant="body1-semibold">
            {title}
          </ZorviTypography>
        ) : null}
        <ZorviTypography color={GetColorForType(type)} numberOfLines={1} variant="body2-regular">
          {name}
        </ZorviTypography>
      </View>
      <ZorviTypography color={NewPalette.grey[500]} variant="caption-medium">
        {age}
      </ZorviTypography>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  row: {...ViewStyles.Row, gap: 12, minHeight: 48, paddingVertical: StyleConstants.SPACING / 2},
  texts: {flex: 1},
})
