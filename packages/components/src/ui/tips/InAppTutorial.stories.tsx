import {Platform, ScrollView, StyleSheet, Text} from 'react-native'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {StyleConstants} from '@/ui/look/styleConstants'
import {InAppTutorial} from './InAppTutorial'

const samples = [
  {
    text: (
      <>
        Remember to say whether you are coming. Your hosts will thank you{' '}
        <Text style={{fontFamily: Platform.select({default: 'System', web: 'system-ui'})}}>🙏</Text>
      </>
    ),
  },
  {buttons: [{label: 'DISMISS'}], text: 'You can change your answer until the event begins.'},
  {
    buttons: [{label: 'DISMISS'}, {label: 'EMAIL SETTINGS', style: 'primary' as const}],
    text: 'Once a week an email reminds you of what your groups have planned.',
  },
]

function Samples() {
  return (
    <ScrollView contentContainerStyle={styles.column}>
      {samples.map((sample, position) => (
        <InAppTutorial {...sample} containerStyle={styles.card} key={position} visible />
      ))}
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  card: {margin: StyleConstants.SPACING},
  column: {maxWidth: 500},
})

export const InAppTutorialStories: StoryGroup = {
  stories: {samples: Samples},
  title: 'InAppTutorial',
}
