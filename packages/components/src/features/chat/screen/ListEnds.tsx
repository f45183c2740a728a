import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {AllThreadMessagesSelector} from '@/model/chat/threadsSelectors'
import type {RootState} from '@/model/store/RootState'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {LoadingContentIndicator} from '../list/LoadingContentIndicator'
import {tutorialText} from './tutorialText'

/** Longer conversations don't show the introduction. */
const maxTutorialMessages = 50

/** Shown above the oldest row: an introduction, or in longer conversations a spinner for older messages. */
export function OldestEnd({isLoading}: {isLoading: boolean}) {
  const {isAdmin, thread = {}, threadId, userId} = useContext(ChatScreenContext)
  const hasFewMessages = useSelector(
    (state: RootState) =>
      Object.keys(AllThreadMessagesSelector(state)[threadId] ?? {}).length < maxTutorialMessages,
  )
  if (!hasFewMessages) {
    return <View style={styles.spinner}>{isLoading && <Spinner size="large" />}</View>
  }
  const text = tutorialText(thread, {isAdmin, userId})
  if (!text) return null
  return (
    <View style={styles.tutorial}>
      <ZorviTypography color={NewPalette.grey[950]} numberOfLines={5} variant="body2-regular">
        {text}
      </ZorviTypography>
    </View>
  )
}

export function NewestEnd() {
  const {threadId} = useContext(ChatScreenContext)
  return <LoadingContentIndicator containerStyle={styles.newest} contentId={threadId} />
}

const styles = StyleSheet.create({
  newest: {marginVertical: StyleConstants.SPACING / 2},
  spinner: {alignItems: 'center', height: 100, justifyContent: 'center'},
  tutorial: {
    alignSelf: 'center',
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    margin: StyleConstants.SPACING,
    maxWidth: 480,
    padding: StyleConstants.SPACING,
  },
})
