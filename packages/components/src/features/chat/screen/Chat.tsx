import {useContext, useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {
  selectThreadMessagesLoaded,
  selectThreadMinCodeVersions,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'
import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import {useMinCodeVersion} from '@/model/device/useMinCodeVersion'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {ConnectionStatusBar} from '@/ui/layout/notes/ConnectionStatusBar'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {SlowLoadingNote} from '@/ui/layout/notes/SlowLoadingNote'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {SkeletonButton, SkeletonMessage} from '@/ui/skeletons/skeletons'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {Conversation} from './Conversation'
import {useThreadWindow} from './useThreadWindow'

/** The open conversation, or its loading, error or no-access state. */
export function Chat() {
  const {hasPermission, isLookupFailed, retryLookup, threadId} = useContext(ChatScreenContext)
  const checkCodeVersion = useMinCodeVersion()
  const window = useThreadWindow()
  const isLoaded = useSelector(
    (state: ThreadsRootState) => selectThreadMessagesLoaded(state)[threadId] ?? false,
  )
  const minCodeVersion = useSelector(
    (state: ThreadsRootState) => selectThreadMinCodeVersions(state)[threadId] ?? 0,
  )
  useEffect(() => void checkCodeVersion(minCodeVersion), [checkCodeVersion, minCodeVersion])

  if (!hasPermission) return <ClosedChat />
  // Polls and updates may load before the messages between them.
  const hasMessages = isLoaded || window.threadContents.some(({type}) => type === 'message')
  if (hasMessages) return <Conversation window={window} />
  return isLookupFailed ? <RetryNote onRetry={retryLookup} /> : <ChatSkeleton />
}

/** The first frame of the screen: only the outline of the text input. */
export function ChatFrame() {
  const {joined, threadType} = useContext(ChatScreenContext)
  return (
    <View style={styles.frame}>
      {(joined || ThreadTypeUtils.IsPrivate(threadType)) && <View style={styles.field} />}
    </View>
  )
}

function ClosedChat() {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()
  const {communityId, threadId, threadType} = useContext(ChatScreenContext)
  if (!ThreadTypeUtils.IsEvent(threadType)) {
    return (
      <View style={styles.gone}>
        <ZorviTypography style={TextStyles.h6}>⚠️</ZorviTypography>
        <ZorviTypography align="center" variant="body1-medium">
          {t('chats:chatGone')}
        </ZorviTypography>
      </View>
    )
  }
  return (
    <View style={styles.gone}>
      <ZorviTypography align="center" variant="body1-medium">
        {t('events:registerToSeeChat')}
      </ZorviTypography>
      <NewZorviButton
        label={t('events:rsvpRegister')}
        onPress={() => navigation.goToDeepLink(ZorviLinks.Event_Details(communityId, threadId))}
        size="large"
      />
    </View>
  )
}

function ChatSkeleton() {
  return (
    <View style={styles.skeleton}>
      <ConnectionStatusBar />
      <View style={styles.messages}>
        <SlowLoadingNote />
        <SkeletonMessage />
        <SkeletonMessage />
        <SkeletonMessage />
      </View>
      <HorizontalSeparator size={0} />
      <SkeletonButton style={styles.composer} />
    </View>
  )
}

const styles = StyleSheet.create({
  composer: {margin: StyleConstants.SPACING, width: 'auto'},
  field: {
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    height: 40,
    marginEnd: 48,
    // Space for the attachment buttons. `marginEnd` leaves space for the send button.
    marginStart: 127,
    marginVertical: StyleConstants.SPACING / 2,
  },
  frame: {flex: 1, justifyContent: 'flex-end'},
  gone: {
    alignItems: 'center',
    flex: 1,
    gap: StyleConstants.SPACING,
    justifyContent: 'center',
    padding: StyleConstants.SPACING,
  },
  messages: {
    flex: 1,
    gap: StyleConstants.SPACING,
    justifyContent: 'flex-end',
    padding: StyleConstants.SPACING,
  },
  skeleton: {flex: 1},
})
