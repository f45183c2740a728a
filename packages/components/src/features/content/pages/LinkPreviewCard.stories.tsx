import {StyleSheet} from 'react-native'
import {samplePhoto} from '@/ui/gallery/samplePhoto'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {FlatList} from '@/ui/lists/FlatList'
import {StyleConstants} from '@/ui/look/styleConstants'
import {LinkPreviewCard} from './LinkPreviewCard'

const channel = {
  faviconUrl: samplePhoto(0),
  imageUrl: samplePhoto(10),
  title: 'Slow Walks: every week a new way along the coast',
  url: 'https://videos.example/slow-walks',
}
const shop = {
  faviconUrl: samplePhoto(90),
  imageUrl: samplePhoto(100),
  title: 'Boots for all weathers',
  url: 'http://shop.example/boots',
}
const brand = {
  faviconUrl: samplePhoto(220),
  imageUrl: samplePhoto(230),
  title: 'Maps that fit into a pocket',
  url: 'https://maps.example',
}
const album = {...brand, faviconUrl: undefined, url: 'https://photos.example/albums/spring-walk'}

const links = [
  {url: 'https://videos.example/watch/a-walk-in-the-rain'},
  ...[channel, {...channel, imageUrl: undefined}, shop, brand, album].map(preview => ({
    preview,
    url: preview.url,
  })),
]

const AllLinks = () => (
  <FlatList
    contentContainerStyle={styles.list}
    data={links}
    keyExtractor={(_, position) => `story${position}`}
    renderItem={({item}) => <LinkPreviewCard {...item} />}
  />
)

const styles = StyleSheet.create({
  list: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})

export const LinkPreviewCardStories: StoryGroup = {
  stories: {all: AllLinks},
  title: 'Content/LinkPreviewCard',
}
