import {memo} from 'react'
import {StyleSheet, View} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'
import {MemberListItem} from '../rows/MemberListItem'
import {InactiveMember} from './InactiveMember'
import type {MemberEntry} from './memberEntries'
import {PendingMemberListItem} from './PendingMemberListItem'

type DirectoryRowProps = {
  communityId: string
  entry: MemberEntry
  highlightText: string
  onPress: (userId: string, memberBucket: string) => void
}

export const DirectoryRow = memo(
  (props: DirectoryRowProps) => (
    <View style={styles.row}>
      <Row {...props} />
    </View>
  ),
  // Entries are new objects after every keystroke, mostly for the same members.
  (before, after) =>
    before.communityId === after.communityId &&
    before.highlightText === after.highlightText &&
    before.onPress === after.onPress &&
    before.entry.member === after.entry.member &&
    before.entry.section === after.entry.section &&
    before.entry.sectionIndex === after.entry.sectionIndex,
)

function Row({communityId, entry, highlightText, onPress}: DirectoryRowProps) {
  const {member, section, sectionIndex} = entry
  const {id = ''} = member
  const testID = `members-${section}-${sectionIndex + 1}`
  if (section === 'pending') {
    return <PendingMemberListItem communityId={communityId} inviteId={id} testID={testID} />
  }
  if (section === 'inactive')
    return <InactiveMember onPress={onPress} testID={testID} userId={id} />
  return (
    <MemberListItem
      communityMember={member}
      highlightText={highlightText}
      memberBucket={section}
      onPress={onPress}
      showBadges
      testID={testID}
      userId={id}
    />
  )
}

const styles = StyleSheet.create({
  row: {
    alignSelf: 'center',
    maxWidth: StyleConstants.BREAKPOINT_XS,
    paddingBottom: StyleConstants.SPACING,
    width: '100%',
  },
})
