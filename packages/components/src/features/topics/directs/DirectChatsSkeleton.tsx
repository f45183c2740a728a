/*
 * Placeholder for a list of chats: a note, a bar in the place of a filter, and ten rows made of a
 * circle, a text bar and a smaller circle. The root element is marked as busy for assistive
 * technology.
 */
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {SlowLoadingNote} from '@/ui/layout/notes/SlowLoadingNote'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {SkeletonButton, SkeletonCircle, SkeletonText} from '@/ui/skeletons/skeletons'

const rowCount = 10

export function DirectChatsSkeleton() {
  // State keeps the widths of the first render, so the bars don't jump when the component renders
  // again. The range is 30 to 100 percent: a random value of 0.5 gives 30 + 35 = 65.
  const [widths] = useState(() =>
    Array.from({length: rowCount}, () => Math.round(30 + Math.random() * 70)),
  )
  return (
    <View aria-busy style={styles.list}>
      <SlowLoadingNote />
      <SkeletonButton style={styles.filter} />
      {widths.map((width, index) => (
        <View key={index} style={styles.row}>
          <SkeletonCircle size={50} />
          <View style={styles.name}>
            <SkeletonText height={20} width={`${width}%`} />
          </View>
          <SkeletonCircle size={24} />
        </View>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  filter: {borderRadius: 100, height: 35, marginBottom: 8, width: '100%'},
  list: {
    alignSelf: 'center',
    maxWidth: StyleConstants.BREAKPOINT_XS,
    padding: StyleConstants.SPACING,
    width: '100%',
  },
  name: {flex: 1},
  row: {...ViewStyles.Row, gap: 12, height: 69},
})
