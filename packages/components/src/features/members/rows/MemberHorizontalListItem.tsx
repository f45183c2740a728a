import {memo, type ReactNode} from 'react'
import {type StyleProp, StyleSheet, type TextStyle, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {type CommunitiesRootState, selectCommunityMember} from '@/model/groups/communitiesSelectors'
import {ResolveFirstName} from '@/model/members/nameHelpers'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {StyleConstants} from '@/ui/look/styleConstants'
import {Avatar} from '@/ui/people/Avatar'
import {useDeletedAccountName} from '@/ui/people/useDeletedAccountName'
import {useUserProfile} from '@/ui/people/useUserProfile'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ProspectiveMemberBadge} from './ProspectiveMemberBadge'

export type MemberHorizontalListItemProps = {
  badge?: (userId: string) => ReactNode
  /** Over the photo's corner or below the name. */
  badgePosition?: 'bottom' | 'overlaid'
  /** Names the list, for analytics; "prospects" also shows the request's status. */
  bucketName: string
  communityId?: string
  compact?: boolean
  disableInteractions?: boolean
  disableNavigation?: boolean
  fetchUserProfile?: boolean
  loggingContext?: string
  newUserIds?: ReadonlySet<string>
  onPress?: (userId: string) => void
  style?: StyleProp<TextStyle>
  testID?: string
  userId: string
}

/** A member in a horizontal list. */
export const MemberHorizontalListItem = memo(function MemberHorizontalListItem({
  badge,
  badgePosition = 'overlaid',
  bucketName,
  communityId = '',
  compact = false,
  disableInteractions = false,
  disableNavigation = false,
  fetchUserProfile = true,
  loggingContext,
  newUserIds,
  onPress,
  style,
  testID,
  userId,
}: MemberHorizontalListItemProps) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const profile = useUserProfile(userId, {enabled: fetchUserProfile})
  const member = useSelector((state: CommunitiesRootState) =>
    selectCommunityMember(state, communityId, userId),
  )
  const deletedAccountName = useDeletedAccountName(userId)
  const name = ResolveFirstName(member?.fullName ? member : profile) || deletedAccountName
  const avatarSize = compact ? 48 : 60

  const press = () => {
    onPress?.(userId)
    const isOnGroupPage = loggingContext === 'groupPage' || loggingContext === 'groupPageContact'
    logger.logEvent(
      isOnGroupPage ? AnalyticsEvent.GroupPage_Member : AnalyticsEvent.MEMBER_PROFILE_TAPPED,
      {context: loggingContext, memberBucket: bucketName},
    )
    if (disableNavigation) return
    navigation.goToUserProfile({contextCommunityId: communityId, userId})
  }

  return (
    <FadingPressable
      accessibilityLabel={name ? undefined : t('shared:loading')}
      disabled={disableInteractions}
      onPress={press}
      role={disableInteractions ? undefined : 'button'}
      style={[styles.tile, {width: avatarSize}]}
      testID={testID}
    >
      <View>
        <Avatar
          fetchUserProfile={fetchUserProfile}
          photoUrl={member?.profilePhotoUrl}
          size={avatarSize}
          userId={userId}
        />
        {badgePosition === 'overlaid' && badge && (
          <View style={styles.corner}>{badge(userId)}</View>
        )}
      </View>
      {bucketName === 'prospects' && (
        <ProspectiveMemberBadge isNew={newUserIds?.has(userId)} userId={userId} />
      )}
      <ZorviTypography
        align="center"
        // Truncated, "Deleted account" would read like an instruction.
        numberOfLines={deletedAccountName ? 2 : 1}
        // Longer names extend into the gap between the tiles.
        style={[{width: avatarSize + StyleConstants.SPACING}, style]}
        variant={compact ? 'caption-regular' : 'body2-regular'}
      >
        {name}
      </ZorviTypography>
      {badgePosition === 'bottom' && badge?.(userId)}
    </FadingPressable>
  )
})

const styles = StyleSheet.create({
  corner: {bottom: -4, position: 'absolute', right: -4},
  tile: {alignItems: 'center', gap: 4},
})
