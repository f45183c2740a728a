import {useEffect} from 'react'
import {StyleSheet} from 'react-native'
import {useSelector} from 'react-redux'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {selectActiveCommunityHiddenMembers} from '@/model/members/memberSelectors'
import {PaymentsFirebase} from '@/model/payments/PaymentsFirebase'
import {selectActiveGroupAllMembershipStatus} from '@/model/payments/stripeSelectors'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {StyleConstants} from '@/ui/look/styleConstants'
import {MemberListItemCompact} from '../rows/MemberListItemCompact'
import {AVATAR_SIZE} from '../rows/MemberListStyles'
import {findInactiveReason} from './inactiveReason'

type InactiveMemberProps = {
  onPress: (userId: string, memberBucket: string) => void
  testID?: string
  userId: string
}

/** An inactive member, whom only admins see, with the reason. */
export function InactiveMember({onPress, testID, userId}: InactiveMemberProps) {
  const dispatch = useAppDispatch()
  const communityId = useSelector(selectActiveCommunityId)
  const member = useSelector(
    (state: RootState) => selectActiveCommunityHiddenMembers(state)[userId],
  )
  const status = useSelector(
    (state: RootState) => selectActiveGroupAllMembershipStatus(state)[userId],
  )
  useEffect(() => {
    dispatch(PaymentsFirebase.PaidMembershipStatusListener_ForGroup(communityId))
  }, [communityId, dispatch])
  return (
    <MemberListItemCompact
      avatarSize={AVATAR_SIZE}
      fullName={member?.fullName}
      onPress={() => onPress(userId, 'inactive')}
      photoUrl={member?.profilePhotoUrl}
      style={styles.row}
      subtext={findInactiveReason(communityId, member, status)}
      testID={testID}
      userId={userId}
    />
  )
}

const styles = StyleSheet.create({
  // Aligns the names with those of the other sections.
  row: {gap: 8, marginHorizontal: StyleConstants.SPACING},
})
