import {useIsFocused} from '@react-navigation/native'
import {useEffect, useEffectEvent, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useStore} from 'react-redux'
import {useZorviAdmin} from '@/model/auth/settings/useZorviAdmin'
import {AttachPrivateChatListeners, AttachSupportChatListeners} from '@/model/chat/ChatFirebase'
import {selectThreadNumUnreadMessages, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {THREAD_TYPE_DIRECT, THREAD_TYPE_GROUP, THREAD_TYPE_SUPPORT} from '@/model/chat/threadTypes'
import {useDirectChatLookup} from '@/model/members/profile/useDirectChatLookup'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {matchesSearch, NormalizeForSearch} from '@/translations/textHelpers'
import {useTranslation} from '@/translations/useTranslation'
import {Spinner} from '@/ui/buttons/Spinner'
import {ZorviFilterInput} from '@/ui/inputs/ZorviFilterInput'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {useIsConnected} from '@/ui/layout/notes/useIsConnected'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {JoinedThread} from '../rows/JoinedThread'
import {RowsInViewContext, useRowsInView} from '../rows/rowsInView'
import {DirectChatsSkeleton} from './DirectChatsSkeleton'
import {usePrivateChatPages} from './usePrivateChatPages'
import {usePrivateChats} from './usePrivateChats'

/** Longer lists show a filter. */
const maxChatsWithoutFilter = 10

const useChatListeners = (isFocused: boolean) => {
  const dispatch = useAppDispatch()
  const [isStaff, isStaffLoading] = useZorviAdmin()
  useDirectChatLookup()
  useEffect(() => {
    if (!isFocused) return
    dispatch(AttachPrivateChatListeners())
    if (!isStaffLoading && !isStaff) dispatch(AttachSupportChatListeners())
  }, [dispatch, isFocused, isStaff, isStaffLoading])
}

export function DirectChats() {
  const isFocused = useIsFocused()
  const {t} = useTranslation()
  const rowsInView = useRowsInView(isFocused)
  const [filter, setFilter] = useState('')
  const chats = usePrivateChats(isFocused)
  const direct = usePrivateChatPages(THREAD_TYPE_DIRECT)
  const group = usePrivateChatPages(THREAD_TYPE_GROUP)
  const queries = [direct, group]
  const isFirstRequest = queries.some(({data, failureCount}) => !data && failureCount === 0)
  const isConnected = useIsConnected()
  const store = useStore<ThreadsRootState>()
  // On a new device, unread chats and the support chat load first. Shows a skeleton until all have loaded,
  // because the others would be inserted above while the user presses a row. Once shown, the list stays.
  const [isPartial, setIsPartial] = useState(() => {
    const unread = selectThreadNumUnreadMessages(store.getState())
    return chats.every(
      ({threadId = '', threadType}) =>
        threadType === THREAD_TYPE_SUPPORT || (unread[threadId] ?? 0) > 0,
    )
  })
  if (isPartial && !(isFirstRequest && isConnected)) setIsPartial(false)
  useChatListeners(isFocused)

  const loadMore = () => {
    for (const {fetchNextPage, hasNextPage, isFetchingNextPage} of queries) {
      if (hasNextPage && !isFetchingNextPage) void fetchNextPage()
    }
  }
  // Matches may be on a later page.
  const canLoadMoreMatches =
    filter !== '' &&
    queries.some(({hasNextPage, isError, isFetching}) => hasNextPage && !isFetching && !isError)
  const loadMoreMatches = useEffectEvent(loadMore)
  useEffect(() => {
    if (canLoadMoreMatches) loadMoreMatches()
  }, [canLoadMoreMatches])

  const canRetrySearch =
    filter !== '' &&
    queries.some(({isError}) => isError) &&
    !canLoadMoreMatches &&
    !queries.some(({isFetching}) => isFetching)
  const searchTerm = NormalizeForSearch(filter)
  const shown = chats.filter(({name}) => matchesSearch(name, searchTerm))
  const retryNote = <RetryNote onRetry={() => queries.forEach(({refetch}) => void refetch())} />
  if (chats.length === 0 && queries.every(({isError}) => isError)) return retryNote
  const isLoading = chats.length === 0 && !queries.some(({data}) => data)
  if (isPartial || isLoading) return <DirectChatsSkeleton />
  return (
    <RowsInViewContext value={rowsInView}>
      <KeyboardAwareList
        ListEmptyComponent={canRetrySearch ? retryNote : undefined}
        ListFooterComponent={
          <View style={styles.foot}>
            {queries.some(({isFetchingNextPage}) => isFetchingNextPage) && <Spinner />}
          </View>
        }
        ListHeaderComponent={
          chats.length > maxChatsWithoutFilter || filter ? (
            <View style={styles.filter}>
              <ZorviFilterInput
                label={t('chats:searchByName')}
                onChangeText={setFilter}
                testID="Directs_Filter"
                value={filter}
              />
            </View>
          ) : undefined
        }
        contentContainerStyle={styles.content}
        data={shown}
        keyExtractor={({threadId = ''}) => threadId}
        keyboardShouldPersistTaps="handled"
        onEndReached={loadMore}
        onViewableItemsChanged={rowsInView.update}
        renderItem={({index, item}) => (
          <JoinedThread joined testID={`${TestId.Directs_Chat}-${index + 1}`} thread={item} />
        )}
        style={styles.list}
        windowSize={5}
      />
    </RowsInViewContext>
  )
}

const styles = StyleSheet.create({
  content: {alignSelf: 'center', maxWidth: StyleConstants.BREAKPOINT_XS, width: '100%'},
  filter: {padding: StyleConstants.SPACING},
  foot: {alignItems: 'center', height: 100, justifyContent: 'center'},
  list: {borderTopColor: NewPalette.grey[100], borderTopWidth: 1},
})
