import {StyleSheet, View} from 'react-native'
import {SlowLoadingNote} from '@/ui/layout/notes/SlowLoadingNote'
import {StyleConstants} from '@/ui/look/styleConstants'
import {SkeletonCircle, SkeletonText} from '@/ui/skeletons/skeletons'
import {AVATAR_SIZE, MemberListStyles} from './MemberListStyles'

const nameWidths = ['45%', '60%', '35%', '50%', '55%'] as const

/** Placeholder rows while the members load. */
export function MemberRowSkeletons() {
  return (
    <View style={styles.rows} testID="members-loading">
      <SlowLoadingNote />
      {nameWidths.map(width => (
        <View key={width} style={MemberListStyles.container}>
          <View style={MemberListStyles.memberContainer}>
            <SkeletonCircle size={AVATAR_SIZE} />
            <SkeletonText width={width} />
          </View>
        </View>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  rows: {
    alignSelf: 'center',
    gap: StyleConstants.SPACING,
    maxWidth: StyleConstants.BREAKPOINT_XS,
    paddingTop: 24,
    width: '100%',
  },
})
