/*
 * Lists the support chats from the store with a name filter above them. Mounting attaches the
 * listeners that supply the chats, and the selector delivers them sorted. The filter text is local
 * state, applied anew on each render. The list reports its visible rows to `rowsInView`, which the
 * rows reach through the context.
 */
import {useIsFocused, useScrollToTop} from '@react-navigation/native'
import {useEffect, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AttachSupportChatListeners} from '@/model/chat/ChatFirebase'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {SortedSupportChatsSelector} from '@/model/chat/topicLists'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {matchesSearch, NormalizeForSearch} from '@/translations/textHelpers'
import {t} from '@/translations/translate'
import {ZorviFilterInput} from '@/ui/inputs/ZorviFilterInput'
import type {FlatList} from '@/ui/lists/FlatList'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {JoinedThread} from '../rows/JoinedThread'
import {RowsInViewContext, useRowsInView} from '../rows/rowsInView'

/** The support chats of all users, shown in the support team's group. */
export function SupportChats() {
  const dispatch = useAppDispatch()
  const chats = useSelector(SortedSupportChatsSelector)
  const list = useRef<FlatList<ThreadRecord>>(null)
  // Losing focus makes the rows count as out of view, even though they stay mounted. The visible
  // items are reported by list key, so `keyExtractor` has to keep returning the thread id.
  const rowsInView = useRowsInView(useIsFocused())
  const [filter, setFilter] = useState('')
  // `void` makes the effect return undefined; otherwise React would take the result of the
  // dispatch for a cleanup function.
  useEffect(() => void dispatch(AttachSupportChatListeners()), [dispatch])
  // Pressing the tab again while it is active scrolls this list to its top.
  useScrollToTop(list)
  // Normalized once per render instead of once per chat. The filter below passes the names as they
  // are.
  const searchTerm = NormalizeForSearch(filter)
  return (
    <RowsInViewContext value={rowsInView}>
      <KeyboardAwareList
        ListHeaderComponent={
          <View style={styles.filter}>
            <ZorviFilterInput
              label={t('topics:filterTopics')}
              onChangeText={setFilter}
              value={filter}
            />
          </View>
        }
        contentContainerStyle={styles.list}
        data={chats.filter(({name}) => matchesSearch(name, searchTerm))}
        hasBottomBar
        keyExtractor={({threadId = ''}) => threadId}
        keyboardShouldPersistTaps="handled"
        onViewableItemsChanged={rowsInView.update}
        ref={list}
        renderItem={({item}) => <JoinedThread joined thread={item} />}
        testID={TestId.Topics_ScrollView}
      />
    </RowsInViewContext>
  )
}

/**
 * On wide screens the list stops growing at the breakpoint and stays centered.
 */
const styles = StyleSheet.create({
  filter: {padding: StyleConstants.SPACING},
  list: {
    alignSelf: 'center',
    maxWidth: StyleConstants.BREAKPOINT_XS,
    paddingBottom: 6 * StyleConstants.SPACING,
    width: '100%',
  },
})
