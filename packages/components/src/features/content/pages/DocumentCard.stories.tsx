import {ScrollView, StyleSheet, useWindowDimensions, View} from 'react-native'
import {COMMUNITY_ID_MINIMAL} from '@/features/gallery/TestData'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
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

/** Width of two cards as in a group. On phones, the list scrolls horizontally. */
const minWidth = 2 * 360

function AllCards() {
  const {width} = useWindowDimensions()
  return (
    <ScrollView horizontal>
      <FlatList
        contentContainerStyle={styles.list}
        data={entries}
        keyExtractor={({document}) => document.id}
        numColumns={2}
        renderItem={({item}) => (
          <View style={styles.card}>
            <DocumentCard {...item} />
          </View>
        )}
        style={{width: Math.max(width, minWidth)}}
      />
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  card: {padding: StyleConstants.SPACING / 2, width: '50%'},
  list: {padding: StyleConstants.SPACING / 2},
})

export const DocumentCardStories: StoryGroup = {
  // Cards open the page in the active group.
  initialActions: [ActiveCommunityChanged(COMMUNITY_ID_MINIMAL)],
  stories: {all: AllCards},
  title: 'Content/PageCard',
}
