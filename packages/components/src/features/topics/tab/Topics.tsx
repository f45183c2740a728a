/*
 * Shows a group's conversations as one flat list that mixes a start entry, section titles, threads
 * and buttons for showing more. `useTopicsState` supplies the topics, `listTopicRows` turns them
 * into rows, and `renderRow` picks a component by the row's kind. Pressing a show-more button sets
 * a flag that feeds back into both steps. Focus controls the listeners as well as which rows count
 * as visible. A long press stores a thread id, which opens the context menu.
 */
import {useIsFocused, useScrollToTop} from '@react-navigation/native'
import BellOff from 'lucide-react-native/icons/bell-off'
import ChevronDown from 'lucide-react-native/icons/chevron-down'
import PenLine from 'lucide-react-native/icons/pen-line'
import {useRef, useState} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {ScreenTitle} from '@/features/groups/ScreenTitle'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {ExperimentFlags} from '@/model/analytics/experiments/ExperimentFlags'
import {useFlag} from '@/model/analytics/experiments/useFlag'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {DropShadow} from '@/ui/layout/DropShadow'
import {FlatList} from '@/ui/lists/FlatList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {JoinedThread} from '../rows/JoinedThread'
import {RowsInViewContext, useRowsInView} from '../rows/rowsInView'
import {NotificationsDisabledBanner} from './NotificationsDisabledBanner'
import {TopicContextMenu} from './TopicContextMenu'
import {listTopicRows, type TopicRow, TopicsSectionId} from './topicRows'
import {useTopicListeners} from './useTopicListeners'
import {useTopicsState} from './useTopicsState'

/**
 * Unpacked once so that the comparisons and the title table below can use the short names.
 */
const {ANNOUNCEMENTS, JOINED, NEW, NOT_JOINED} = TopicsSectionId

/** A group's conversations: new, joined and others. */
export function Topics({communityId}: {communityId: string}) {
  const isFocused = useIsFocused()
  const logger = useLoggingService()
  const list = useRef<FlatList<TopicRow>>(null)
  // While the screen is covered, its rows report themselves as not visible, so they can hold back
  // their loading.
  const rowsInView = useRowsInView(isFocused)
  // Drives the shadow at the top of the list. Scroll events keep setting the same boolean, and
  // React skips the update when it hasn't changed. A negative offset from overscrolling counts as
  // not scrolled.
  const [isScrolled, setIsScrolled] = useState(false)
  // An empty string means that no menu is open.
  const [menuId, setMenuId] = useState('')
  // This flag and the next are never set back to false here, so an expanded section stays expanded
  // until the component is mounted anew. The parent does that on a change of group by using the
  // group's id as the key.
  const [withArchived, setWithArchived] = useState(false)
  const [withInactive, setWithInactive] = useState(false)
  const mayCreate = useHasRolePermission({communityId, permission: 'topicsCreate'})
  const hasCreateFlow = useFlag(ExperimentFlags.Topics_CreateFlow)
  // The flags go to this hook and to `listTopicRows` alike, so the topics and the show-more rows
  // are derived from the same values.
  const topics = useTopicsState(communityId, {withArchived, withInactive})
  useTopicListeners(communityId, isFocused)
  useScrollToTop(list)

  // Every group has an announcements thread, so the list hasn't loaded until it exists.
  const isEmpty = topics.totalThreadCount === 0 && !!topics.announcementThread.threadId
  // The start entry needs both the role permission and the experiment flag; either one alone
  // leaves it out.
  const rows = listTopicRows(topics, {
    hasStartEntry: mayCreate && hasCreateFlow,
    withArchived,
    withInactive,
  })
  // Closing resets the id to '', but the menu keeps its own copy, so its title and dialogs don't
  // lose their thread.
  const openMenu = (threadId: string) => {
    logger.logEvent(AnalyticsEvent.Chat_LongPressed)
    setMenuId(threadId)
  }
  // Each early return narrows the row type. After the three special kinds, what is left is a
  // thread row, which has the fields read below.
  const renderRow = ({item}: {item: TopicRow}) => {
    if (item.kind === 'start') return <StartTopicEntry />
    if (item.kind === 'title') return <SectionTitle section={item.section} />
    if (item.kind === 'showMore') {
      return (
        <ShowMore
          onPress={() => (item.section === JOINED ? setWithInactive(true) : setWithArchived(true))}
          section={item.section}
        />
      )
    }
    // The section alone sets the flags. An announcement is pinned and joined, a new topic is
    // marked new but not joined, and a topic from the last section has all three false. The
    // position serves only the test id.
    const {position, section, thread} = item
    return (
      <JoinedThread
        isNew={section === NEW}
        isPinned={section === ANNOUNCEMENTS}
        joined={section === JOINED || section === ANNOUNCEMENTS}
        onLongPress={openMenu}
        testID={`topic-${section}-${position}`}
        thread={thread}
      />
    )
  }
  return (
    <RowsInViewContext value={rowsInView}>
      <View style={styles.area}>
        <FlatList
          ListHeaderComponent={<ListHeader isEmpty={isEmpty} />}
          contentContainerStyle={styles.list}
          data={rows}
          initialNumToRender={20}
          keyExtractor={({key}) => key}
          onScroll={({nativeEvent}) => setIsScrolled(nativeEvent.contentOffset.y > 0)}
          onViewableItemsChanged={rowsInView.update}
          ref={list}
          renderItem={renderRow}
          scrollEventThrottle={50}
          showsVerticalScrollIndicator={Platform.OS === 'web'}
          testID={TestId.Topics_ScrollView}
          windowSize={5}
        />
        <DropShadow visible={isScrolled} />
      </View>
      <TopicContextMenu
        communityId={communityId}
        onClose={() => setMenuId('')}
        threadId={menuId}
        visible={menuId !== ''}
      />
    </RowsInViewContext>
  )
}

/**
 * Scrolls with the rows, since it is the list's header. The hint appears for a count of zero once
 * the announcements thread has an id; a count of zero without that id still means loading.
 */
function ListHeader({isEmpty}: {isEmpty: boolean}) {
  const {t} = useTranslation()
  return (
    <>
      <NotificationsDisabledBanner />
      <View style={styles.header}>
        <ScreenTitle screen="topics" />
        {isEmpty && (
          <ZorviTypography align="center" color={NewPalette.grey[500]}>
            {t('topics:startNewConversation')}
          </ZorviTypography>
        )}
      </View>
    </>
  )
}

/**
 * Has no entry for announcements. `SectionTitle` returns before the lookup in that case, which
 * also lets the compiler accept the index.
 */
const titles = {
  [JOINED]: 'topics:joined',
  [NEW]: 'topics:new',
  [NOT_JOINED]: 'topics:notJoined',
} as const

function SectionTitle({section}: {section: TopicsSectionId}) {
  const {t} = useTranslation()
  // Pinned announcements get no heading, even if a title row exists for them.
  if (section === ANNOUNCEMENTS) return null
  return (
    <View style={styles.title}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t(titles[section])}
      </ZorviTypography>
      {section === NOT_JOINED && <BellOff color={NewPalette.fg} size={16} />}
    </View>
  )
}

/**
 * Looks like a text field but acts as a button: a press leads to the screen for adding a topic,
 * and no text is kept here.
 */
function StartTopicEntry() {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <View style={styles.start}>
      <NewZorviTextInput
        RightComponent={<PenLine color={NewPalette.grey[500]} size={16} />}
        onPress={() => navigation.goToTopics_Add()}
        placeholder={t('topics:startTopicCta')}
        presentationOnly
        testID="Topics_Start"
      />
    </View>
  )
}

/**
 * The caller chooses which flag to set with the same comparison as the one below. Change both
 * together, or the label won't match what the press reveals: the joined section reveals inactive
 * topics, another section archived ones.
 */
function ShowMore({onPress, section}: {onPress: () => void; section: TopicsSectionId}) {
  const {t} = useTranslation()
  const isJoined = section === JOINED
  return (
    <View style={styles.more}>
      <NewZorviButton
        IconLeft={ChevronDown}
        color={NewPalette.grey[500]}
        label={t(isJoined ? 'topics:showAll' : 'topics:showArchived')}
        mode="text"
        onPress={onPress}
        size="small"
        testID={isJoined ? TestId.TopicsTab_ShowAll : TestId.TopicsTab_ShowArchived}
      />
    </View>
  )
}

/**
 * The list is capped at the breakpoint width and centered, while the surrounding area fills the
 * screen so that the shadow isn't limited to the column.
 */
const styles = StyleSheet.create({
  area: {flex: 1},
  header: {gap: 8, padding: StyleConstants.SPACING, paddingBottom: 8},
  list: {
    alignSelf: 'center',
    maxWidth: StyleConstants.BREAKPOINT_XS,
    paddingBottom: 6 * StyleConstants.SPACING,
    width: '100%',
  },
  more: {alignItems: 'center', paddingVertical: 8},
  start: {paddingBottom: 8, paddingHorizontal: StyleConstants.SPACING},
  title: {
    ...ViewStyles.Row,
    gap: 8,
    paddingBottom: 8,
    paddingHorizontal: StyleConstants.SPACING,
    paddingTop: StyleConstants.SPACING,
  },
})
