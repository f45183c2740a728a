import {StyleSheet, View} from 'react-native'
import {SlowLoadingNote} from '@/ui/layout/notes/SlowLoadingNote'
import {StyleConstants} from '@/ui/look/styleConstants'
import {SkeletonImage, SkeletonText} from './skeletons'

/** Placeholder for a page with titled sections while it loads. */
export function SkeletonSections() {
  return (
    <View>
      <SlowLoadingNote />
      <View style={styles.sections}>
        {[1, 2, 3].map(section => (
          <View key={section} style={styles.section}>
            <SkeletonText height={24} width="40%" />
            <SkeletonImage height={96} style={styles.card} width="100%" />
          </View>
        ))}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  card: {borderRadius: StyleConstants.ROUNDNESS},
  section: {gap: StyleConstants.SPACING},
  sections: {gap: 2 * StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
