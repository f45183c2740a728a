/*
 * Shows a user's profile in a modal, with a bar of further members over the scrolling content. The
 * outer component handles only visibility, while ProfileWithMembersBar holds the state: which
 * member is shown and how tall the bar is.
 */
import {useState} from 'react'
import {ScrollView} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {Spacer} from '@/ui/layout/Spacer'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {TestId} from '@/ui/testIds/TestId'
import type {UserProfileModalProps} from '../memberModals'
import {MoreMembersBar} from './MoreMembersBar'
import {useMoreMembers} from './useMoreMembers'
import {UserProfileView} from './UserProfileView'

/** Implementation of `UserProfileModal`, loaded when it first opens. */
export function UserProfileModalImpl({onDismiss, visible, ...profile}: UserProfileModalProps) {
  // The content is mounted only while visible, so closing drops the chosen member and the next
  // opening starts again from userId.
  return (
    <NativeModal closeButton onDismiss={onDismiss} closesWithScreen visible={visible}>
      {visible && <ProfileWithMembersBar {...profile} onClose={onDismiss} />}
    </NativeModal>
  )
}

type ProfileWithMembersBarProps = Omit<UserProfileModalProps, 'onDismiss' | 'visible'> & {
  onClose: () => void
}

/**
 * One shared array, because a literal as the default value would be a new array on each render and
 * look like a changed list to hooks that compare by identity.
 */
const noMembers: string[] = []

function ProfileWithMembersBar({
  contextCommunityId = '',
  interactive = true,
  moreMembersBucketName = '',
  moreMembersList = noMembers,
  moreMembersTitle = '',
  onClose,
  readOnly = true,
  userId,
}: ProfileWithMembersBarProps) {
  const {bottom} = useSafeAreaInsets()
  // Stays 0 until the bar reports its height. With a bar of 80 and a bottom inset of 34, the
  // spacer adds 114 plus the standard spacing, so the end of the profile can scroll clear of the
  // bar.
  const [barHeight, setBarHeight] = useState(0)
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
