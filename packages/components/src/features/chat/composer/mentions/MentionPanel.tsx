import {useContext, useEffect, useRef, useState} from 'react'
import {type FlatListInstance, type HostInstance, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {
  THREAD_TYPE_COMMUNITY,
  THREAD_TYPE_COMMUNITY_V2,
  ThreadTypeUtils,
} from '@/model/chat/threadTypes'
import {useTranslation} from '@/translations/useTranslation'
import {preventFocusLoss} from '@/ui/inputs/preventFocusLoss'
import {FlatList} from '@/ui/lists/FlatList'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ChatCommand} from './ChatCommand'
import {announceCommand} from './mentionRules'
import {MentionSuggestion} from './MentionSuggestion'
import type {MentionCandidate} from './useThreadMentionsAudience'

type PanelProps = {
  highlighted: number
  showsAnnounceCommand: boolean
  onPick: (userId: string, fullName: string) => void
  suggestions: readonly MentionCandidate[]
}

const defaultMaxHeight = 390

/** Limits the panel's height: it grows upwards from the text input, and must not cover the chat's header. */
const useAvailableHeight = () => {
  const {top} = useSafeAreaInsets()
  const panel = useRef<HostInstance>(null)
  const [maxHeight, setMaxHeight] = useState(defaultMaxHeight)
  const measure = () =>
    panel.current?.measureInWindow((_x, y, _width, height) => {
      const availableHeight = y + height - top - StyleConstants.MOBILE_HEADER_HEIGHT
      if (availableHeight > 0) setMaxHeight(Math.min(availableHeight, defaultMaxHeight))
    })
  return {maxHeight, measure, panel}
}

/** Suggests people to mention, in a panel above the text input. */
export function MentionPanel({highlighted, showsAnnounceCommand, onPick, suggestions}: PanelProps) {
  const list = useRef<FlatListInstance>(null)
  const {maxHeight, measure, panel} = useAvailableHeight()
  useEffect(() => {
    if (suggestions[highlighted]) {
      list.current?.scrollToIndex({
        animated: !Motion.isReduced(),
        index: highlighted,
        viewPosition: 0.5,
      })
    }
  }, [highlighted, suggestions])

  return (
    // A press must not blur the text input, since that closes the panel.
    <View {...preventFocusLoss} onLayout={measure} ref={panel} style={[styles.panel, {maxHeight}]}>
      <FlatList
        data={suggestions}
        getItemLayout={(_, index) => ({index, length: rowHeight, offset: index * rowHeight})}
        keyExtractor={({userId}) => userId}
        keyboardShouldPersistTaps="always"
        ref={list}
        renderItem={({index, item}) => (
          <MentionSuggestion
            {...item}
            onPress={onPick}
            selected={index === highlighted}
            underLine={index < suggestions.length - 1}
          />
        )}
        role="menu"
        style={styles.list}
      />
      {showsAnnounceCommand && (
        <AnnounceCommand
          hasSuggestionsAbove={suggestions.length > 0}
          onPress={() => onPick(announceCommand, announceCommand)}
        />
      )}
    </View>
  )
}

const announcePermissionKey = (threadType: string) => {
  if (threadType === THREAD_TYPE_COMMUNITY || threadType === THREAD_TYPE_COMMUNITY_V2) {
    return 'chats:availableToAdminsAndModerators'
  }
  return ThreadTypeUtils.IsEvent(threadType)
    ? 'chats:availableToAdminsAndHosts'
    : 'chats:availableToAdmins'
}

function AnnounceCommand({
  hasSuggestionsAbove,
  onPress,
}: {
  hasSuggestionsAbove: boolean
  onPress: () => void
}) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {threadType} = useContext(ChatScreenContext)
  return (
    <ChatCommand
      command={`@${announceCommand}`}
      description={t(announcePermissionKey(threadType))}
      onPress={() => {
        logger.logEvent(AnalyticsEvent.CHAT_ANNOUNCE_TAPPED, {threadType})
        onPress()
      }}
      subText={t('newFeature:announce.mentionAndEmail')}
      suggestions={hasSuggestionsAbove}
      testID={TestId.Chat_AnnounceButton}
    />
  )
}

const rowHeight = 47

const styles = StyleSheet.create({
  list: {flexGrow: 0},
  panel: {
    backgroundColor: NewPalette.bg,
    borderColor: NewPalette.grey[200],
    borderRadius: 10,
    borderWidth: 1,
    bottom: '100%',
    boxShadow: '0 2px 12px #0004',
    left: 0,
    marginBottom: 8,
    overflow: 'hidden',
    position: 'absolute',
    right: 0,
  },
})
