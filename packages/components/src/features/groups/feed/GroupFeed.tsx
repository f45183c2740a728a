import {type Ref, use, useEffect, useState} from 'react'
import {type LayoutChangeEvent, Platform, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {ScreenTitle} from '../ScreenTitle'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  AttachCommunityPerUserThreadStateListener,
  AttachCommunityThreadStateListener,
} from '@/model/chat/ChatFirebase'
import {SharedEventUtils} from '@/model/events/SharedEventUtils'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useGroupFeedQuery} from '@/model/groups/useGroupFeedQuery'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useDeviceTimezone, useToday} from '@/model/time/useClock'
import {t} from '@/translations/translate'
import {useTranslation} from '@/translations/useTranslation'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {SlowLoadingNote} from '@/ui/layout/notes/SlowLoadingNote'
import {FlatList} from '@/ui/lists/FlatList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {type FeedRow, feedRows, nameOfDay} from './feedRows'
import {MarkdownItem, SkeletonItem} from './MarkdownItem'

/** Loads the topic states that links in the feed need. */
const useTopicStateListeners = (communityId: string) => {
  const dispatch = useAppDispatch()
  const userId = useSelector(selectActiveUserId)
  useEffect(() => {
    if (!communityId || !userId) return
    dispatch(AttachCommunityThreadStateListener(communityId))
    dispatch(AttachCommunityPerUserThreadStateListener(userId, communityId))
  }, [communityId, dispatch, userId])
}

const renderRow = ({item: row}: {item: FeedRow}) =>
  'item' in row ? <MarkdownItem item={row.item} /> : <DayHeader time={row.dayOf} />

/** Loads more pages while the list is too short to scroll, because onEndReached isn't called then. */
const useLoadUntilScrollable = (feed: ReturnType<typeof useGroupFeedQuery>) => {
  const [contentHeight, setContentHeight] = useState(0)
  const [height, setHeight] = useState(0)
  const {fetchNextPage, hasNextPage, isFetching, isFetchNextPageError} = feed
  const isShort = height > 0 && contentHeight <= height
  const needsNextPage = isShort && hasNextPage && !isFetching && !isFetchNextPageError
  useEffect(() => {
    if (needsNextPage) void fetchNextPage()
  }, [fetchNextPage, needsNextPage])
  return {
    onContentSizeChange: (_width: number, newHeight: number) => setContentHeight(newHeight),
    onLayout: ({nativeEvent}: LayoutChangeEvent) => setHeight(nativeEvent.layout.height),
  }
}

export function GroupFeed({ref}: {ref?: Ref<FlatList<FeedRow>>}) {
  const {communityId} = use(CommunityContext)
  useTopicStateListeners(communityId)
  const feed = useGroupFeedQuery(communityId)
  const [isRefreshing, setIsRefreshing] = useState(false)
  const {onContentSizeChange, onLayout} = useLoadUntilScrollable(feed)

  const refresh = async () => {
    setIsRefreshing(true)
    await feed.refetch()
    setIsRefreshing(false)
  }

  return (
    <FlatList
      ListEmptyComponent={<EmptyFeed feed={feed} />}
      ListHeaderComponent={Title}
      contentContainerStyle={styles.content}
      data={feedRows(feed.data?.pages ?? [])}
      onContentSizeChange={onContentSizeChange}
      onEndReached={() => {
        if (feed.hasNextPage && !feed.isFetchingNextPage) void feed.fetchNextPage()
      }}
      onLayout={onLayout}
      onRefresh={refresh}
      ref={ref}
      refreshing={isRefreshing}
      renderItem={renderRow}
      showsVerticalScrollIndicator={Platform.OS === 'web'}
    />
  )
}

function Title() {
  return (
    <View style={styles.title}>
      <ScreenTitle screen="feed" />
    </View>
  )
}

function DayHeader({time}: {time: number}) {
  const {t} = useTranslation()
  const name = nameOfDay(time, useToday())
  const timezone = useDeviceTimezone()
  return (
    <ZorviTypography color={NewPalette.grey[500]} style={styles.day} variant="body1-medium">
      {name ? t(name) : SharedEventUtils.HumanReadableDate(time, timezone)}
    </ZorviTypography>
  )
}

function EmptyFeed({feed}: {feed: ReturnType<typeof useGroupFeedQuery>}) {
  // Offline, the query is paused.
  if (feed.isFetching || feed.isPaused) {
    return (
      <View style={styles.loading}>
        <SlowLoadingNote />
        <SkeletonItem />
        <SkeletonItem />
        <SkeletonItem />
      </View>
    )
  }
  if (feed.isError) return <RetryNote onRetry={() => void feed.refetch()} />
  return <ZorviTypography style={styles.empty}>{t('inbox:noRecentActivity')}</ZorviTypography>
}

const styles = StyleSheet.create({
  // The last row stays clear of the tab bar.
  content: {
    alignSelf: 'center',
    maxWidth: StyleConstants.BREAKPOINT_XS,
    paddingBottom: StyleConstants.MOBILE_BOTTOM_NAV_HEIGHT + 40,
    width: '100%',
  },
  day: {paddingHorizontal: StyleConstants.SPACING, paddingTop: StyleConstants.SPACING},
  empty: {padding: StyleConstants.SPACING},
  title: {paddingHorizontal: StyleConstants.SPACING, paddingTop: StyleConstants.SPACING},
  // Leaves space for the day header.
  loading: {paddingTop: 40},
})
