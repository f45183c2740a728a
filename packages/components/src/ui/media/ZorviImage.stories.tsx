import {StyleSheet, View} from 'react-native'
import {samplePhoto} from '@/ui/gallery/samplePhoto'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {ZorviImage} from './ZorviImage'

const Column = ({uri}: {uri: string}) => (
  <View style={styles.column}>
    <ZorviImage resizeMode="contain" style={styles.wide} uri={uri} />
    {[1, 2, 0.5].map(aspectRatio => (
      <ZorviImage aspectRatio={aspectRatio} key={aspectRatio} style={styles.image} uri={uri} />
    ))}
  </View>
)

/** Left: an invalid URL. Right: a valid one. */
const Grid = () => (
  <View style={styles.grid}>
    <Column uri="no address at all" />
    <Column uri={samplePhoto(140)} />
  </View>
)

const styles = StyleSheet.create({
  column: {alignItems: 'center', flex: 1, justifyContent: 'space-evenly'},
  grid: {flex: 1, flexDirection: 'row', justifyContent: 'space-evenly'},
  image: {width: 100},
  wide: {height: 60, width: '100%'},
})

export const ZorviImageStories: StoryGroup = {stories: {various: Grid}, title: 'Zorvi Image'}
