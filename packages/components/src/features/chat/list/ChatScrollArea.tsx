import {
  type ReactElement,
  type ReactNode,
  useContext,
  useImperativeHandle,
  useRef,
  useState,
} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {ChatScreenScrollContext} from '@/model/chat/ChatScreenContext'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useInitialLastRead} from '../screen/reading/useInitialLastRead'
import {MessageList, type MessageListRef} from './MessageList'
import type {ThreadRow} from './rows'
import {keyExtractor} from './threadListItems'

type ScrollAreaProps = {
  /** Rerenders the rows when it changes, like FlatList's `extraData`. */
  extraData?: unknown
  /** Shown above the oldest row. */
  footerElement: ReactElement
  /** Shown below the newest row. */
  headerElement: ReactElement
  onLoadMoreMessages: () => void
  renderRow: (row: ThreadRow) => ReactNode
  /** Newest first. */
  rows: readonly ThreadRow[]
}

/** Milliseconds until a new message is part of the list. */
const scrollDelay = 100

/**
 * In browsers, LegendList doesn't finish an animated scroll whose end moves as rows are measured. The newest
 * message would stay below the visible area.
 */
const canAnimateToEnd = Platform.OS !== 'web'

const rowKey = ({item}: ThreadRow) => keyExtractor(item)
const rowType = ({item}: ThreadRow) => item.type

/** The message list, with the newest message at the bottom. Scrolling up loads older ones. */
export function ChatScrollArea({
  extraData,
  footerElement,
  headerElement,
  onLoadMoreMessages,
  renderRow,
  rows,
}: ScrollAreaProps) {
  const listRef = useRef<MessageListRef>(null)
  const scrollRef = useContext(ChatScreenScrollContext)
  const [hasScrolled, setHasScrolled] = useState(false)
  const [canJump, setCanJump] = useState(false)
  const [jumpedTo, setJumpedTo] = useState('')
  const hasReadBefore = useInitialLastRead() > 0
  const data = rows.toReversed()
  // With many unread messages, this is the oldest loaded one until a jump there has loaded older ones.
  const firstUnread = data.findIndex(row => row.isFirstUnread)
  const firstUnreadKey = firstUnread >= 0 ? rowKey(data[firstUnread]) : ''

  const scrollToCenter = (index: number) => {
    setHasScrolled(true)
    void listRef.current?.scrollToIndex({animated: !Motion.isReduced(), index, viewPosition: 0.5})
  }

  useImperativeHandle(scrollRef, () => ({
    scrollToBottom: () =>
      void setTimeout(
        () => void listRef.current?.scrollToEnd({animated: canAnimateToEnd && !Motion.isReduced()}),
        scrollDelay,
      ),
    scrollToMessage: messageId => {
      const index = data.findIndex(row => rowKey(row) === messageId)
      if (index >= 0) scrollToCenter(index)
    },
  }))

  return (
    <View style={styles.area}>
      <MessageList
        ListFooterComponent={headerElement}
        ListHeaderComponent={footerElement}
        contentContainerStyle={styles.content}
        data={data}
        extraData={extraData}
        getItemType={rowType}
        keyExtractor={rowKey}
        onFirstVisibleItemChanged={({index}) => setCanJump(firstUnread >= 0 && index > firstUnread)}
        onStartReached={() => {
          if (hasScrolled) onLoadMoreMessages()
        }}
        onStartReachedThreshold={0.5}
        onUserScroll={() => setHasScrolled(true)}
        ref={listRef}
        renderItem={({item}) => renderRow(item)}
        style={styles.area}
      />
      {hasReadBefore && canJump && firstUnreadKey !== jumpedTo && (
        <JumpToLastRead
          onPress={() => {
            setJumpedTo(firstUnreadKey)
            scrollToCenter(firstUnread)
          }}
        />
      )}
    </View>
  )
}

function JumpToLastRead({onPress}: {onPress: () => void}) {
  const {t} = useTranslation()
  return (
    <FadingPressable onPress={onPress} role="button" style={styles.jump}>
      <ZorviTypography color={NewPalette.secondary.base} variant="body2-semibold">
        {t('chats:jumpToLastRead')}
      </ZorviTypography>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  area: {flex: 1},
  // minHeight: LegendList aligns the header with the rows at the bottom if there are few. paddingBottom:
  // space for the reaction bar below the newest message.
  content: {minHeight: '100%', paddingBottom: StyleConstants.SPACING * 1.5},
  jump: {
    alignSelf: 'center',
    backgroundColor: NewPalette.bg,
    borderColor: NewPalette.grey[200],
    borderRadius: 20,
    borderWidth: 1,
    paddingHorizontal: StyleConstants.SPACING,
    paddingVertical: StyleConstants.SPACING / 2,
    position: 'absolute',
    top: StyleConstants.SPACING,
  },
})
