/*
 * Opens a user's profile in a native modal and lets the viewer move on to other members through a
 * bar at the bottom. UserProfileWindow mounts the content on opening and hands its dismiss
 * callback down as onClose, so the profile itself can close the modal.
 */
import {useState} from 'react'
import {ScrollView} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {Spacer} from '@/ui/layout/Spacer'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {TestId} from '@/ui/testIds/TestId'
import type {UserProfileModalProps} from '../memberWindows'
import {MoreMembersBar} from './MoreMembersBar'
import {useMoreMembers} from './useMoreMembers'
import {UserProfileView} from './UserProfileView'

/** What `UserProfileModal` opens. */
export function UserProfileWindow({onDismiss, visible, ...profile}: UserProfileModalProps) {
  return (
    <NativeModal closeButton onDismiss={onDismiss} hasNoInput visible={visible}>
      {visible && <ProfileWithOthers {...profile} onClose={onDismiss} />}
    </NativeModal>
  )
}

/**
 * Leaves out the two props that the modal itself consumes. The dismiss callback comes back under
 * the name onClose.
 */
type ProfileWithOthersProps = Omit<UserProfileModalProps, 'onDismiss' | 'visible'> & {
  onClose: () => void
}

const nobody: string[] = []

/**
 * The optional props get their defaults here, so the profile and the bar receive definite values.
 * A caller that leaves out readOnly gets a read-only profile.
 */
function ProfileWithOthers({
  contextCommunityId = '',
  interactive = true,
  moreMembersBucketName = '',
  moreMembersList = nobody,
  moreMembersTitle = '',
  onClose,
  readOnly = true,
  userId,
}: ProfileWithOthersProps) {
  const {bottom} = useSafeAreaInsets()
  const [barHeight, setBarHeight] = useState(0)
  // The profile follows memberId, not userId. As it is also the key of UserProfileView, another
  // member means a fresh mount, and state such as an open dialog doesn't carry over from the
  // previous profile.
  const {memberId, showMember} = useMoreMembers(userId, moreMembersList)
  return (
    <>
      <ScrollView showsVerticalScrollIndicator={false} testID={TestId.UserProfile_ScrollView}>
        <UserProfileView
          contextCommunityId={contextCommunityId}
          interactive={interactive}
          key={memberId}
          memberId={memberId}
          onClose={onClose}
          readOnly={readOnly}
        />
        <Spacer size={barHeight + StyleConstants.SPACING + bottom} />
      </ScrollView>
      <MoreMembersBar
        bucketName={moreMembersBucketName}
        communityId={contextCommunityId}
        onHeight={setBarHeight}
        onMemberPress={showMember}
        title={moreMembersTitle}
        userIds={moreMembersList}
      />
    </>
  )
}
