import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {samplePhoto} from '@/ui/gallery/samplePhoto'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {FlatList} from '@/ui/lists/FlatList'
import {StyleConstants} from '@/ui/look/styleConstants'
import {DocumentCard} from './Documents'

const heroImageUrl = samplePhoto(200)

const entries = [
  {document: {heroImageUrl, title: 'Document title'}},
  {document: {heroImageUrl, title: 'Document title'}, isNew: true},
  {document: {title: 'No image document'}},
  {document: {title: 'Everything you need for a weekend of walking in the hills 2'}},
  {document: {title: 'Short'}},
].map(({document, ...entry}, position) => ({
  ...entry,
  document: {...document, id: `document${position}`},
}))

/** Two columns where there is room for two titles. */
function AllCards() {
  const columns = useWindowDimensions().width < StyleConstants.BREAKPOINT_XS ? 1 : 2
  return (
    <FlatList
      columnWrapperStyle={columns > 1 && styles.row}
      contentContainerStyle={styles.list}
      data={entries}
      keyExtractor={({document}) => document.id}
      key={columns}
      numColumns={columns}
      renderItem={({item}) => (
        <View style={styles.card}>
          <DocumentCard {...item} />
        </View>
      )}
    />
  )
}

const styles = StyleSheet.create({
  card: {flex: 1},
  list: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  row: {gap: StyleConstants.SPACING},
})

export const DocumentCardStories: StoryGroup = {stories: {all: AllCards}, title: 'Content/PageCard'}
