import {useMemo} from 'react'
import {type StyleProp, View, type ViewStyle} from 'react-native'
import {useSelector} from 'react-redux'
import {selectActiveCommunityMembers} from '@/model/members/memberSelectors'
import {useToday} from '@/model/time/useClock'
import {t} from '@/translations/translate'
import {BadgesApi} from '../../badges/BadgesApi'
import type {CommunityBadges} from '../../badges/communityBadges'
import {HorizontalMembersList} from '../../rows/HorizontalMembersList'
import {findRecentSupporters} from './recentSupporters'

const noBadges: CommunityBadges = {}

type RecentMembershipMembersProps = {communityId: string; style?: StyleProp<ViewStyle>}

/** Members who bought a membership in the last two weeks. */
export function RecentMembershipMembers({communityId, style}: RecentMembershipMembersProps) {
  const members = useSelector(selectActiveCommunityMembers)
  const {data: badges = noBadges} = BadgesApi.useCommunityBadges(communityId)
  const today = useToday()
  const userIds = useMemo(
    () => findRecentSupporters(members, badges, today),
    [badges, members, today],
  )
  if (userIds.length === 0) return null
  return (
    <View style={style}>
      <HorizontalMembersList
        bucketName="recentMemberships"
        communityId={communityId}
        label={t('members:recentSupporters')}
        loggingContext="recentMemberships"
        userIds={userIds}
      />
    </View>
  )
}
