import {
  type ReactElement,
  type ReactNode,
  useContext,
  useImperativeHandle,
  useRef,
  useState,
} from 'react'
import {StyleSheet, View} from 'react-native'
import {ChatScreenScrollContext} from '@/model/chat/ChatScreenContext'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {MessageList, type MessageListRef} from './MessageList'
import type {ThreadRow} from './rows'
import {keyExtractor} from './threadListItems'

type ScrollAreaProps = {
  /** Changes when rows have to be drawn anew although their records are the same. */
  extraData?: unknown
  /** Above the oldest row. */
  footerElement: ReactElement
  /** Beneath the newest row. */
  headerElement: ReactElement
  onLoadMoreMessages: () => void
  renderRow: (row: ThreadRow) => ReactNode
  /** Newest first. */
  rows: readonly ThreadRow[]
}

/** Milliseconds until what somebody has just written has its place in the list. */
const untilShown = 100

const rowKey = ({item}: ThreadRow) => keyExtractor(item)
const rowType = ({item}: ThreadRow) => item.type

/** The conversation itself: newest at the bottom, older ones when somebody scrolls up to them. */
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
  const [isJumpOffered, setIsJumpOffered] = useState(false)
  const [hasJumped, setHasJumped] = useState(false)
  const data = rows.toReversed()
  const firstUnread = data.findIndex(row => row.isFirstUnread)

  const center = (index: number) => {
    setHasScrolled(true)
    void listRef.current?.scrollToIndex({animated: !Motion.isReduced(), index, viewPosition: 0.5})
  }

  useImperativeHandle(scrollRef, () => ({
    scrollToBottom: () =>
      void setTimeout(
        () => void listRef.current?.scrollToEnd({animated: !Motion.isReduced()}),
        untilShown,
      ),
    scrollToMessage: messageId => {
      const index = data.findIndex(row => rowKey(row) === messageId)
      if (index >= 0) center(index)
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
        onFirstVisibleItemChanged={({index}) =>
          setIsJumpOffered(firstUnread >= 0 && index > firstUnread)
        }
        onStartReached={() => {
          if (hasScrolled) onLoadMoreMessages()
        }}
        onStartReachedThreshold={0.5}
        onUserScroll={() => setHasScrolled(true)}
        ref={listRef}
        renderItem={({item}) => renderRow(item)}
        style={styles.area}
      />
      {isJumpOffered && !hasJumped && firstUnread > 0 && (
        <JumpToLastRead
          onPress={() => {
            setHasJumped(true)
            center(firstUnread)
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
  // With a least height the list sets what stands above its rows down together with them.
  // Below, the newest message's reactions find room when it is selected.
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
