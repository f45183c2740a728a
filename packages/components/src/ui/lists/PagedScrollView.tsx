import type {ComponentProps} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'

type PagedScrollViewProps = ComponentProps<typeof ScrollView> & {pageCount: number}

/**
 * Horizontal paging in browsers. When a list adds pages before the current one, Safari snaps to the page with
 * the same index. So every page has a snap point from the start, including pages that aren't rendered yet.
 */
export function PagedScrollView({children, pageCount, style, ...pages}: PagedScrollViewProps) {
  return (
    <ScrollView {...pages} pagingEnabled={false} style={[style, stopping]}>
      <View style={styles.places}>
        {Array.from({length: pageCount}, (_, index) => (
          <View key={index} style={[styles.place, stop]} />
        ))}
      </View>
      {children}
    </ScrollView>
  )
}

const stopping: object = {scrollSnapType: 'x mandatory'}
const stop: object = {scrollSnapAlign: 'start'}

const styles = StyleSheet.create({
  place: {flex: 1},
  places: {...StyleSheet.absoluteFill, flexDirection: 'row'},
})
