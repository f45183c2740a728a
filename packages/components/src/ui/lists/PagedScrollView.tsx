import type {ComponentProps} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'

type PagedScrollViewProps = ComponentProps<typeof ScrollView> & {pageCount: number}

/**
 * Horizontal paging in browsers. When a list adds pages before the current one, Safari snaps to the page with
 * the same index. So every page has a snap point from the start, including pages that aren't rendered yet.
 */
export function PagedScrollView({children, pageCount, style, ...pages}: PagedScrollViewProps) {
  return (
    <ScrollView {...pages} pagingEnabled={false} style={[style, snapContainer]}>
      <View style={styles.snapPoints}>
        {Array.from({length: pageCount}, (_, index) => (
          <View key={index} style={[styles.snapPoint, snapToStart]} />
        ))}
      </View>
      {children}
    </ScrollView>
  )
}

const snapContainer: object = {scrollSnapType: 'x mandatory'}
const snapToStart: object = {scrollSnapAlign: 'start'}

const styles = StyleSheet.create({
  snapPoint: {flex: 1},
  snapPoints: {...StyleSheet.absoluteFill, flexDirection: 'row'},
})
