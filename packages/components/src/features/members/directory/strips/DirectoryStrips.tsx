import {useIsFocused} from '@react-navigation/native'
import {useMemo} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {InviteRecommendations} from '@/features/invites/recommendations/InviteRecommendations'
import {selectHasMemberMetrics} from '@/model/groups/communitiesSelectors'
import {useMyContactsByGroupQuery} from '@/model/invites/contacts/useMyContactsByGroupQuery'
import {
  selectActiveCommunityMembers,
  selectActiveCommunityMembershipPlanRequestUserIds,
  selectActiveCommunityProspectsUserIds,
  selectRecentlyJoinedUserIds,
  selectRecentlyUpdatedMemberIds,
} from '@/model/members/memberSelectors'
import {useCanReadCheckIns} from '@/model/members/useCanReadCheckIns'
import {useMemberMetricsListener} from '@/model/members/useMemberMetricsListener'
import type {RootState} from '@/model/store/RootState'
import {useTranslation} from '@/translations/useTranslation'
import {useDemo} from '@/ui/demo/DemoContext'
import {StyleConstants} from '@/ui/look/styleConstants'
import {SkeletonCircle, SkeletonText} from '@/ui/skeletons/skeletons'
import {LeaderBoardSection} from '../../leaderboard/LeaderBoardSection'
import {rankMembers} from '../../leaderboard/ranking'
import {
  HorizontalMembersList,
  type HorizontalMembersListProps,
} from '../../rows/HorizontalMembersList'
import {RecentMembershipMembers} from './RecentMembershipMembers'

type DirectoryStripsProps = {
  communityId: string
  /** Hides the strips that small groups don't need. */
  isLargeGroup: boolean
}

/**
 * Horizontal strips of members: pending requests, new members, contacts, recent updates and top
 * attendees.
 */
export function DirectoryStrips({communityId, isLargeGroup}: DirectoryStripsProps) {
  const {t} = useTranslation()
  const {isDemo} = useDemo()
  const joinedIds = useSelector(selectRecentlyJoinedUserIds)
  const updatedIds = useSelector(selectRecentlyUpdatedMemberIds)
  const contacts = useMyContactsByGroupQuery({communityId, enabled: useIsFocused()}).data?.users
  return (
    <>
      <Strip
        bucketName="membershipTierRequests"
        communityId={communityId}
        fetchUserProfile
        label={t('members:membershipTierRequests')}
        loggingContext="membershipTierRequests"
        userIds={useSelector(selectActiveCommunityMembershipPlanRequestUserIds)}
      />
      <Strip
        bucketName="prospects"
        communityId={communityId}
        fetchUserProfile
        label={t('members:joinRequests')}
        loggingContext="prospects"
        userIds={useSelector(selectActiveCommunityProspectsUserIds)}
      />
      <RecentMembershipMembers communityId={communityId} style={styles.strip} />
      <InviteRecommendations context="members" style={styles.recommendations} />
      {isLargeGroup && (
        <Strip
          bucketName="new"
          communityId={communityId}
          label={t('members:newThisWeek')}
          loggingContext="members"
          userIds={joinedIds}
        />
      )}
      <Strip
        bucketName="myContacts"
        communityId={communityId}
        fetchUserProfile
        label={t('members:myContacts')}
        loggingContext="members"
        userIds={useMemo(() => (contacts ?? []).map(({userId}) => userId), [contacts])}
      />
      {isLargeGroup && !isDemo && (
        <Strip
          bucketName="updated"
          communityId={communityId}
          label={t('members:recentUpdates')}
          loggingContext="members"
          userIds={updatedIds}
        />
      )}
      {isLargeGroup && <TopAttendees communityId={communityId} />}
    </>
  )
}

const Strip = (props: HorizontalMembersListProps) =>
  props.userIds.length > 0 && (
    <View style={styles.strip}>
      <HorizontalMembersList {...props} />
    </View>
  )

const maxTopAttendees = 12

/** The members with the most check-ins. Users who may not read check-ins see an empty list. */
function TopAttendees({communityId}: {communityId: string}) {
  const members = useSelector(selectActiveCommunityMembers)
  const canReadCheckIns = useCanReadCheckIns(communityId)
  useMemberMetricsListener(communityId, canReadCheckIns)
  const topAttendeeIds = useMemo(
    () =>
      rankMembers(canReadCheckIns ? members : {}, 'month')
        .slice(0, maxTopAttendees)
        .map(({id}) => id),
    [canReadCheckIns, members],
  )
  const hasMetrics = useSelector((state: RootState) => selectHasMemberMetrics(state, communityId))
  // Reserves the space: the member list below must not move under the user's finger.
  if (canReadCheckIns && !hasMetrics && topAttendeeIds.length === 0) {
    return (
      <View style={[styles.leaders, styles.waiting]}>
        <SkeletonText height={24} width="50%" />
        <View style={styles.faces}>
          {[1, 2, 3, 4, 5].map(face => (
            <SkeletonCircle key={face} size={60} />
          ))}
        </View>
      </View>
    )
  }
  return (
    <View style={styles.leaders}>
      <LeaderBoardSection
        allCommunityMembers={members}
        attendanceLeaderboardUserIds={topAttendeeIds}
        communityId={communityId}
        hasCheckInPermission={canReadCheckIns}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  faces: {flexDirection: 'row', gap: StyleConstants.SPACING},
  leaders: {minHeight: 208, paddingTop: 24},
  recommendations: {
    padding: StyleConstants.SPACING,
    paddingTop: 2 * StyleConstants.SPACING,
  },
  strip: {paddingTop: 24},
  waiting: {
    gap: 2 * StyleConstants.SPACING,
    overflow: 'hidden',
    paddingLeft: StyleConstants.SPACING,
  },
})
