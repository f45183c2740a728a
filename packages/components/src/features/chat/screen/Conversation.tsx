import {useContext, useRef, useState} from 'react'
import {Keyboard, Pressable, StyleSheet, type TextInputInstance, View} from 'react-native'
import {useSelector} from 'react-redux'
import {ConnectionStatusBar} from '../../../ui/layout/ConnectionStatusBar'
import {NewPalette} from '../../../ui/look/palette'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {useShowSnackbar} from '../../../ui/overlays/useShowSnackbar'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {selectActiveUserIsAdminInActiveCommunity} from '../../members/memberSelectors'
import type {RootState} from '../../store/RootState'
import type {MessageFlagsRecord, MessageMentions} from '../chatRecords'
import {MessageInput} from '../composer/MessageInput'
import {ChatTexts} from '../englishTexts'
import {ChatScrollArea} from '../list/ChatScrollArea'
import {buildRows, type ThreadRow} from '../list/rows'
import {THREAD_TYPE_ANNOUNCEMENT, ThreadTypeUtils} from '../threadTypes'
import {ChatScreenContext, ChatScreenScrollContext} from './ChatScreenContext'
import {JoinArea} from './JoinArea'
import {NewestEnd, OldestEnd} from './ListEnds'
import {useOpeningReadMark} from './useOpeningReadMark'
import {useReadMark} from './useReadMark'
import {useSelection} from './useSelection'
import {useSendMessage} from './useSendMessage'
import type {useThreadWindow} from './useThreadWindow'

/** Milliseconds until a new message has its place in the list. */
const untilShown = 100

export function Conversation({window}: {window: ReturnType<typeof useThreadWindow>}) {
  const {threadType} = useContext(ChatScreenContext)
  const scrollRef = useContext(ChatScreenScrollContext)
  const showSnackbar = useShowSnackbar()
  const inputRef = useRef<TextInputInstance>(null)
  const {clearSelection} = useSelection()
  const {sendText} = useSendMessage()
  const rows = useRows(window.threadContents)
  useReadMark()

  const handleSend = (text: string, mentions: MessageMentions, flags: MessageFlagsRecord) => {
    setTimeout(() => scrollRef.current?.scrollToBottom(), untilShown)
    sendText(text, mentions, {flags}).catch(() =>
      showSnackbar({text: ChatTexts.sendFailed, variant: 'danger'}),
    )
  }
  const turnAway = () => {
    Keyboard.dismiss()
    clearSelection()
  }

  return (
    <View style={styles.screen}>
      <ConnectionStatusBar />
      <ChatScrollArea
        footerElement={<OldestEnd isLoading={window.loadingMoreMessages} />}
        headerElement={<NewestEnd />}
        onLoadMoreMessages={window.onLoadMoreMessages}
        renderRow={row => (
          <Pressable accessible={false} onPress={turnAway}>
            <PlainRow row={row} />
          </Pressable>
        )}
        rows={rows}
      />
      <BottomOf threadType={threadType}>
        <MessageInput inputRef={inputRef} onSendPress={handleSend} onTouch={clearSelection} />
      </BottomOf>
    </View>
  )
}

const useRows = (items: Parameters<typeof buildRows>[0]) => {
  const {userId} = useContext(ChatScreenContext)
  const lastRead = useOpeningReadMark()
  const build = (former?: readonly ThreadRow[]) => ({
    items,
    lastRead,
    rows: buildRows(items, {lastRead, userId}, former),
  })
  const [built, setBuilt] = useState(() => build())
  if (built.items === items && built.lastRead === lastRead) return built.rows
  const next = build(built.rows)
  setBuilt(next)
  return next.rows
}

function PlainRow({row}: {row: ThreadRow}) {
  const {item} = row
  return (
    <ZorviTypography variant="body2-regular">
      {item.type === 'message' ? `${item.ownerId}: ${item.content}` : item.type}
    </ZorviTypography>
  )
}

/** The composer for whoever may write, a word or a way in for the others. */
function BottomOf({children, threadType}: {children: React.ReactNode; threadType: string}) {
  const {t} = useTranslation()
  const {joined} = useContext(ChatScreenContext)
  const isAdmin = useSelector((state: RootState) => selectActiveUserIsAdminInActiveCommunity(state))
  if (threadType === THREAD_TYPE_ANNOUNCEMENT) {
    if (isAdmin) return children
    return (
      <View style={styles.notice}>
        <ZorviTypography align="center" color={NewPalette.grey[500]}>
          {t('topics:onlyAdminCanSend')}
        </ZorviTypography>
      </View>
    )
  }
  if (ThreadTypeUtils.IsPrivate(threadType) || joined) return children
  return joined === false && <JoinArea />
}

const styles = StyleSheet.create({
  notice: {
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    margin: StyleConstants.SPACING,
    padding: StyleConstants.SPACING,
  },
  screen: {flex: 1},
})
