import {type Ref, use, useEffect, useState} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {ScreenTitle} from '@/features/groups/ScreenTitle'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  AttachCommunityPerUserThreadStateListener,
  AttachCommunityThreadStateListener,
} from '@/model/chat/ChatFirebase'
import {SharedEventUtils} from '@/model/events/SharedEventUtils'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useGroupFeedQuery} from '@/model/groups/useGroupFeedQuery'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {t} from '@/translations/translate'
import {useTranslation} from '@/translations/useTranslation'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {WaitingNote} from '@/ui/layout/notes/WaitingNote'
import {FlatList} from '@/ui/lists/FlatList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {type FeedRow, feedRows, nameOfDay} from './feedRows'
import {MarkdownItem, SkeletonItem} from './MarkdownItem'

/** The feed tells of topics, whose states its links need. */
const useTopicStates = (communityId: string) => {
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

export function GroupFeed({ref}: {ref?: Ref<FlatList<FeedRow>>}) {
  const {communityId} = use(CommunityContext)
  useTopicStates(communityId)
  const feed = useGroupFeedQuery(communityId)
  const [isPulled, setIsPulled] = useState(false)

  const refresh = async () => {
    setIsPulled(true)
    await feed.refetch()
    setIsPulled(false)
  }

  return (
    <FlatList
      ListEmptyComponent={<EmptyFeed feed={feed} />}
      ListHeaderComponent={Title}
      contentContainerStyle={styles.content}
      data={feedRows(feed.data?.pages ?? [])}
      onEndReached={() => {
        if (feed.hasNextPage && !feed.isFetchingNextPage) void feed.fetchNextPage()
      }}
      onRefresh={refresh}
      ref={ref}
      refreshing={isPulled}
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
  const name = nameOfDay(time)
  return (
    <ZorviTypography color={NewPalette.grey[500]} style={styles.day} variant="body1-medium">
      {name ? t(name) : SharedEventUtils.HumanReadableDate(time)}
    </ZorviTypography>
  )
}

function EmptyFeed({feed}: {feed: ReturnType<typeof useGroupFeedQuery>}) {
  // Offline, nobody knows what is new.
  if (feed.isFetching || feed.isPaused) {
    return (
      <View style={styles.waiting}>
        <WaitingNote />
        <SkeletonItem />
        <SkeletonItem />
        <SkeletonItem />
      </View>
    )
  }
  if (feed.isError) return <RetryNote onRetry={() => void feed.refetch()} />
  return <ZorviTypography style={styles.nothing}>{t('inbox:noRecentActivity')}</ZorviTypography>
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
  nothing: {padding: StyleConstants.SPACING},
  title: {paddingHorizontal: StyleConstants.SPACING, paddingTop: StyleConstants.SPACING},
  // Beneath the room of the day's name.
  waiting: {paddingTop: 40},
})
