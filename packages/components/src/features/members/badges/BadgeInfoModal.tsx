import {useMemo, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {useGroupMembers} from '@/model/members/useGroupMembers'
import {t} from '@/translations/translate'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {UserProfileModal} from '../memberModals'
import {MemberListItemCompact} from '../rows/MemberListItemCompact'
import {findMembersWithBadge, hasBadge} from './badgeHolders'
import {BigBadge} from './BigBadge'
import {type CommunityBadgeRecord, CommunityBadgeType} from './communityBadges'
import {JoinMembershipButton} from './JoinMembershipButton'

type BadgeInfoModalProps = {
  badge: CommunityBadgeRecord
  communityId: string
  onDismiss: () => void
  visible: boolean
}

/** A badge with its description and the members who have it. */
export function BadgeInfoModal({onDismiss, visible, ...content}: BadgeInfoModalProps) {
  return (
    <NativeModal
      closeButton
      onDismiss={onDismiss}
      title={t('members:badgeInfo')}
      closesWithScreen
      visible={visible}
    >
      {visible && <BadgeInfo {...content} />}
    </NativeModal>
  )
}

function BadgeInfo({badge, communityId}: Pick<BadgeInfoModalProps, 'badge' | 'communityId'>) {
  const activeUserId = useSelector(selectActiveUserId)
  const members = useGroupMembers(communityId)
  const holders = useMemo(() => findMembersWithBadge(members, badge), [badge, members])
  const [profileId, setProfileId] = useState('')

  const canJoinMembership =
    badge.type === CommunityBadgeType.MembershipTier &&
    !hasBadge(members[activeUserId] ?? {}, badge)
  return (
    <>
      <DropShadowScrollView contentContainerStyle={styles.content}>
        <View style={styles.badge}>
          <BigBadge badge={badge} context="badgeInfo" size={80} />
          {badge.name ? (
            <ZorviTypography align="center" variant="title2-semibold">
              {badge.name}
            </ZorviTypography>
          ) : null}
          {badge.description ? (
            <ZorviTypography align="center">{badge.description}</ZorviTypography>
          ) : null}
        </View>
        <JoinMembershipButton canJoinMembership={canJoinMembership} />
        <HorizontalSeparator />
        <ZorviTypography role="heading" style={styles.heading} variant="body2-semibold">
          {t('members:badgeMembers', {count: holders.length})}
        </ZorviTypography>
        {holders.map(({fullName, id, profilePhotoUrl}) => (
          <MemberListItemCompact
            fullName={fullName}
            key={id}
            onPress={() => setProfileId(id)}
            photoUrl={profilePhotoUrl}
            userId={id}
          />
        ))}
      </DropShadowScrollView>
      <UserProfileModal
        contextCommunityId={communityId}
        onDismiss={() => setProfileId('')}
        userId={profileId}
        visible={profileId !== ''}
      />
    </>
  )
}

const styles = StyleSheet.create({
  badge: {alignItems: 'center', gap: 8},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  heading: {textTransform: 'uppercase'},
})
