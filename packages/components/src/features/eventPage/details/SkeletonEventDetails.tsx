import {StyleSheet, View} from 'react-native'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {SlowLoadingNote} from '@/ui/layout/notes/SlowLoadingNote'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useMaxImageHeight} from '@/ui/media/useMaxImageHeight'
import {SkeletonCircle, SkeletonImage, SkeletonText} from '@/ui/skeletons/skeletons'

const people = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10]

/** Placeholder while the event is loading. */
export const SkeletonEventDetails = () => (
  <>
    <SlowLoadingNote />
    <View aria-hidden style={styles.page}>
      <SkeletonImage height="auto" style={[styles.cover, useMaxImageHeight()]} width="100%" />
      <View style={styles.part}>
        <SkeletonText height={28} width="50%" />
        <Line size={18} />
      </View>
      <HorizontalSeparator />
      <View style={styles.part}>
        <SkeletonText width="30%" />
        {people.map(person => (
          <Line key={person} size={40} />
        ))}
      </View>
    </View>
  </>
)

const Line = ({size}: {size: number}) => (
  <View style={styles.line}>
    <SkeletonCircle size={size} />
    <SkeletonText width="50%" />
  </View>
)

const styles = StyleSheet.create({
  cover: {aspectRatio: 1},
  line: {alignItems: 'center', flexDirection: 'row', gap: 12},
  page: {
    alignSelf: 'center',
    flex: 1,
    maxWidth: StyleConstants.COLUMN,
    overflow: 'hidden',
    width: '100%',
  },
  part: {gap: 12, padding: StyleConstants.SPACING},
})
