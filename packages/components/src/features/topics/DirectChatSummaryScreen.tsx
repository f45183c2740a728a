/*
 * Lists the person's direct, group and support chats outside of communities, with a name filter
 * and loading on scroll. Two paged queries, one for each thread type, put what they fetch into the
 * store, and listeners are attached beside them. The rows are read from the store through
 * usePrivateChats, not from the query results; the queries serve for cursors, progress and errors.
 * A change in the store therefore reaches the list whichever way it came.
 */
import {useInfiniteQuery} from '@tanstack/react-query'
import Plus from 'lucide-react-native/icons/plus'
import {useEffect, useState} from 'react'
import {FlatList, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {NewZorviButton} from '../../ui/buttons/NewZorviButton'
import {Spinner} from '../../ui/buttons/Spinner'
import {ZorviFilterInput} from '../../ui/inputs/ZorviFilterInput'
import {BackButton} from '../../ui/layout/BackButton'
import {LoadingScreen} from '../../ui/layout/LoadingScreen'
import {MobileHeader} from '../../ui/layout/MobileHeader'
import {RetryNote} from '../../ui/layout/RetryNote'
import {SharedStyles} from '../../ui/layout/SharedStyles'
import {StyleConstants} from '../../ui/look/styleConstants'
import {useTranslation} from '../../ui/translations/useTranslation'
import {selectActiveUserId} from '../auth/authSelectors'
import {
  AttachPrivateChatListeners,
  AttachSupportChatListeners,
  type ChatCursor,
  LoadPrivateChats,
} from '../chat/ChatFirebase'
import type {UserChatState} from '../chat/chatRecords'
import {UserChatStateBatchLoaded} from '../chat/threadsActions'
import {
  AllSupportChatsSelector,
  AllThreadLastActivityTimestampsSelector,
  AllThreadLastReadTimestampsSelector,
  AllThreadLastUserMessageTimestampsSelector,
  AllThreadsSelector,
} from '../chat/threadsSelectors'
import {ChatSubType, THREAD_TYPE_DIRECT, THREAD_TYPE_GROUP} from '../chat/threadTypes'
import {MINUTE, WEEK} from '../data/durations'
import {useDirectChatLookup} from '../members/profile/useDirectChatLookup'
import {useZorviNavigation} from '../navigation/useZorviNavigation'
import {selectIsZorviAdmin} from '../store/uiSelectors'
import {useAppDispatch} from '../store/useAppDispatch'
import {JoinedThread} from './JoinedThread'

/**
 * Serves both as the size asked for and as the measure of a full page in findCursor, so the two
 * cannot drift apart.
 */
const batchSize = 50
/**
 * The filter appears from the eleventh chat on. The count is taken before filtering, and a filter
 * with text in it keeps the field in place even if the chats become fewer.
 */
const fewChats = 10

/** The page ends at its least active chat; equal and missing times are told apart by the id. */
const findCursor = (chats: Record<string, UserChatState>): ChatCursor | undefined => {
  const entries = Object.entries(chats)
  // A page with fewer than 50 chats is the last one. Undefined tells the query that there is no
  // next page.
  if (entries.length < batchSize) return undefined
  // Missing times count as -1 and so come before all real ones, and equal times go by the smaller
  // id. With a at 300 and b and c without a time, the order is b, c, a, and the cursor is b with a
  // null time. The null is passed on as it is, not as -1.
  const [[threadId, {lastActivityTimestamp = null}] = ['', {}]] = entries.toSorted(
    ([oneId, one], [otherId, other]) =>
      (one.lastActivityTimestamp ?? -1) - (other.lastActivityTimestamp ?? -1) ||
      (oneId < otherId ? -1 : 1),
  )
  return {lastActivityTimestamp, threadId}
}

/**
 * Both thread types share this hook but not their pages, since the type and the user are part of
 * the query key. Nothing is fetched until the user's id is known.
 */
const usePages = (threadType: string) => {
  const dispatch = useAppDispatch()
  const userId = useSelector(selectActiveUserId)
  return useInfiniteQuery({
    enabled: userId !== '',
    gcTime: WEEK,
    getNextPageParam: findCursor,
    initialPageParam: undefined as ChatCursor | undefined,
    // The dispatch is what brings the chats to the screen. The returned batch stays in the query's
    // cache, where findCursor works out the next page from it.
    queryFn: async ({pageParam}) => {
      const chatStates = await LoadPrivateChats({batchSize, cursor: pageParam, threadType, userId})
      dispatch(UserChatStateBatchLoaded({chatStates, userId}))
      return chatStates
    },
    queryKey: ['userChatState', threadType, userId],
    staleTime: 10 * MINUTE,
  })
}

/** The person's conversations outside of groups, the latest first. */
export const usePrivateChats = () => {
  const threads = useSelector(AllThreadsSelector)
  const support = useSelector(AllSupportChatsSelector)
  const activeAt = useSelector(AllThreadLastActivityTimestampsSelector)
  const readAt = useSelector(AllThreadLastReadTimestampsSelector)
  const writtenAt = useSelector(AllThreadLastUserMessageTimestampsSelector)
  const isStaff = useSelector(selectIsZorviAdmin)
  // A chat that has been opened but neither written in nor read stays hidden, unless its subtype
  // is CONTACT or INVITE_ACCEPTED. A missing time counts as 0 and so as not done.
  const isShown = ({threadId = '', threadSubType, threadType}: (typeof support)[number]) =>
    (threadType === THREAD_TYPE_DIRECT || threadType === THREAD_TYPE_GROUP) &&
    (threadSubType === ChatSubType.CONTACT ||
      threadSubType === ChatSubType.INVITE_ACCEPTED ||
      (writtenAt[threadId] ?? 0) > 0 ||
      (readAt[threadId] ?? 0) > 0)
  const own = Object.values(threads)
    .filter(isShown)
    .map(thread => ({...thread, name: thread.name || 'Unnamed chat'}))
  // Staff get no support rows here. For others each support chat is shown under one fixed name,
  // without passing through isShown.
  const ofSupport = isStaff ? [] : support.map(thread => ({...thread, name: 'Zorvi Support'}))
  const timeOf = ({threadId = ''}: {threadId?: string}) => activeAt[threadId] ?? 0
  // Sorts a new array, so the store's data is not touched. Chats without a recorded activity count
  // as 0 and sink to the end; on equal times the support chats stay ahead, because they are spread
  // first and the sort is stable.
  return [...ofSupport, ...own].sort((one, other) => timeOf(other) - timeOf(one))
}

export function DirectChatSummaryScreen() {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader
        left={<BackButton />}
        right={
          <NewZorviButton
            IconLeft={Plus}
            label={t('shared:new')}
            mode="text"
            onPress={() => navigation.goToDirectChats_New()}
            size="small"
            testID="Directs_New"
          />
        }
        title={t('chats:directChats')}
      />
      <DirectChats />
    </View>
  )
}

function DirectChats() {
  const dispatch = useAppDispatch()
  const isStaff = useSelector(selectIsZorviAdmin)
  const {t} = useTranslation()
  const [filter, setFilter] = useState('')
  const chats = usePrivateChats()
  // These are hook calls, so their number and order have to be the same on every render.
  const queries = [usePages(THREAD_TYPE_DIRECT), usePages(THREAD_TYPE_GROUP)]
  useDirectChatLookup()
  // Runs again when the staff flag changes. The condition matches the one in usePrivateChats,
  // which leaves support chats out for staff.
  useEffect(() => {
    dispatch(AttachPrivateChatListeners())
    if (!isStaff) dispatch(AttachSupportChatListeners())
  }, [dispatch, isStaff])

  // Both sides are lowercased, so case does not matter. An empty filter is part of every name and
  // lets all chats through.
  const wanted = filter.toLocaleLowerCase()
  const shown = chats.filter(({name}) => name.toLocaleLowerCase().includes(wanted))
  // Each type pages on its own: one may have reached its end while the other goes on. The check
  // for a running fetch keeps repeated scroll events from asking for the same page again.
  const loadMore = () => {
    for (const {fetchNextPage, hasNextPage, isFetchingNextPage} of queries) {
      if (hasNextPage && !isFetchingNextPage) void fetchNextPage()
    }
  }
  const isLoading = queries.some(query => query.isLoading)
  // Chats already in the store are shown at once, even while a query loads or after one fails. The
  // loading screen needs an empty store, and the retry note also needs both queries to have
  // failed.
  if (chats.length === 0 && isLoading) return <LoadingScreen />
  if (chats.length === 0 && queries.every(({isError}) => isError)) {
    return <RetryNote onRetry={() => queries.forEach(query => void query.refetch())} />
  }
  // The header is passed as an element, not as an inline component. A new component type on each
  // render would remount the filter field, and it would lose focus while the person types.
  return (
    <FlatList
      ListFooterComponent={
        <View style={styles.foot}>
          {queries.some(({isFetchingNextPage}) => isFetchingNextPage) && <Spinner />}
        </View>
      }
      ListHeaderComponent={
        chats.length > fewChats || filter ? (
          <View style={styles.filter}>
            <ZorviFilterInput
              label={t('chats:searchByName')}
              onChangeText={setFilter}
              value={filter}
            />
          </View>
        ) : undefined
      }
      data={shown}
      keyExtractor={({threadId = ''}) => threadId}
      keyboardShouldPersistTaps="handled"
      onEndReached={loadMore}
      renderItem={({index, item}) => (
        <JoinedThread joined testID={`Directs_Chat-${index + 1}`} thread={item} />
      )}
    />
  )
}

/**
 * The foot keeps its height of 100 with or without the spinner, so the list does not jump when a
 * page starts or ends loading.
 */
const styles = StyleSheet.create({
  filter: {padding: StyleConstants.SPACING},
  foot: {alignItems: 'center', height: 100, justifyContent: 'center'},
})
