import {useIsFocused} from '@react-navigation/native'
import Bell from 'lucide-react-native/icons/bell'
import BellOff from 'lucide-react-native/icons/bell-off'
import LogOut from 'lucide-react-native/icons/log-out'
import Plus from 'lucide-react-native/icons/plus'
import {useContext, useEffect, useState} from 'react'
import {FlatList, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {NewZorviButton} from '../../ui/buttons/NewZorviButton'
import {NewPalette} from '../../ui/look/palette'
import {StyleConstants} from '../../ui/look/styleConstants'
import {useShowSnackbar} from '../../ui/overlays/useShowSnackbar'
import {ZorviListMenu} from '../../ui/overlays/ZorviListMenu'
import {TestId} from '../../ui/testIds/TestId'
import {ZorviTypography} from '../../ui/text/ZorviTypography'
import {useTranslation} from '../../ui/translations/useTranslation'
import {useLoggingService} from '../analytics/LoggingContext'
import {selectActiveUserId} from '../auth/authSelectors'
import {
  AttachBenefitChatListeners,
  AttachCommunityChatListeners,
  AttachCommunityPerUserThreadStateListener,
  AttachCommunityThreadStateListener,
  AttachEventChatListeners,
} from '../chat/ChatFirebase'
import type {ThreadRecord} from '../chat/chatRecords'
import {FirebaseLeaveConversation} from '../chat/membership'
import {CommunityBenefitsLoaded} from '../chat/threadsActions'
import {AllThreadJoinStatesSelector, AllThreadsSelector} from '../chat/threadsSelectors'
import {THREAD_TYPE_ANNOUNCEMENT} from '../chat/threadTypes'
import {useCommunityStateQuery} from '../data/useCommunityStateQuery'
import {useMinCodeVersion} from '../data/useMinCodeVersion'
import {EventsFirebase} from '../events/EventsFirebase'
import {CommunityContext} from '../groups/CommunityContext'
import {useCountedVisits} from '../members/badges/lastVisits'
import {useZorviNavigation} from '../navigation/useZorviNavigation'
import {threadNewMessageNotificationsEnabledSelector} from '../notifications/notificationSelectors'
import {updateNotificationSettingsChatsNewMessagesPerThread} from '../notifications/notificationSettings'
import {useHasRolePermission} from '../roles/useHasRolePermission'
import type {RootState} from '../store/RootState'
import {useAppDispatch} from '../store/useAppDispatch'
import {JoinedThread} from './JoinedThread'
import {useTopicsState} from './useTopicsState'

/** The first screen of a group: its conversations. */
export function TopicsScreen() {
  const {communityId} = useContext(CommunityContext)
  return communityId ? <Topics communityId={communityId} key={communityId} /> : null
}

/** Brings the group's conversations, and what the person has read of them. */
const useTopicListeners = (communityId: string, isFocused: boolean) => {
  const dispatch = useAppDispatch()
  const checkVersion = useMinCodeVersion()
  const userId = useSelector(selectActiveUserId)
  const {data} = useCommunityStateQuery({communityId})
  useEffect(() => void checkVersion(data?.minCodeVersions?.topicsTab), [checkVersion, data])
  useEffect(() => {
    const benefits = data?.benefits ?? []
    if (benefits.length > 0) dispatch(CommunityBenefitsLoaded({benefits, communityId}))
  }, [communityId, data, dispatch])
  useCountedVisits('topics', communityId, isFocused)
  useEffect(() => {
    if (!userId) return
    dispatch(AttachCommunityThreadStateListener(communityId))
    dispatch(AttachCommunityPerUserThreadStateListener(userId, communityId))
    dispatch(EventsFirebase.CommunityEventChatsListener(communityId))
    dispatch(AttachBenefitChatListeners(userId))
    dispatch(AttachEventChatListeners(userId))
    dispatch(AttachCommunityChatListeners(communityId, userId))
  }, [communityId, dispatch, userId])
}

type Row =
  | {isNew?: boolean; isPinned?: boolean; joined?: boolean; kind: 'thread'; thread: ThreadRecord}
  | {key: string; kind: 'more'; label: string; onPress: () => void}
  | {kind: 'title'; title: string}

const keyOf = (row: Row) => {
  if (row.kind === 'thread') return row.thread.threadId ?? ''
  return row.kind === 'more' ? row.key : row.title
}

function Topics({communityId}: {communityId: string}) {
  const isFocused = useIsFocused()
  const dispatch = useAppDispatch()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const joined = useSelector(AllThreadJoinStatesSelector)
  const canCreate = useHasRolePermission({communityId, permission: 'topicsCreate'})
  const [withInactive, setWithInactive] = useState(false)
  const [withArchived, setWithArchived] = useState(false)
  const [menuId, setMenuId] = useState('')
  useTopicListeners(communityId, isFocused)
  const topics = useTopicsState(communityId, {withArchived, withInactive})
  const {announcementThread} = topics

  const section = (
    title: string,
    threads: readonly ThreadRecord[],
    {more, ...fields}: {isNew?: boolean; joined?: boolean; more?: Row | false},
  ): Row[] =>
    threads.length > 0 || more
      ? [
          {kind: 'title', title},
          ...threads.map(thread => ({...fields, kind: 'thread' as const, thread})),
          ...(more ? [more] : []),
        ]
      : []
  const rows: Row[] = [
    // Nothing could be opened before the group's record is there.
    ...(announcementThread.threadId
      ? [
          {
            isPinned: true,
            joined: joined[announcementThread.threadId] ?? true,
            kind: 'thread' as const,
            thread: {...announcementThread, name: t('topics:announcements')},
          },
        ]
      : []),
    ...section(t('shared:new'), topics.newTopics, {isNew: true}),
    ...section(t('topics:joined'), topics.joinedTopics, {
      joined: true,
      more: topics.inactiveJoinedTopicCount > 0 &&
        !withInactive && {
          key: 'inactive',
          kind: 'more',
          label: t('topics:showAll'),
          onPress: () => setWithInactive(true),
        },
    }),
    ...section(t('topics:notJoined'), topics.notJoinedTopics, {
      more: topics.inactiveNotJoinedTopicCount > 0 &&
        !withArchived && {
          key: 'archived',
          kind: 'more',
          label: t('topics:showArchived'),
          onPress: () => setWithArchived(true),
        },
    }),
  ]
  return (
    <>
      <FlatList
        ListFooterComponent={
          <View style={styles.foot}>
            {rows.length <= 1 && (
              <ZorviTypography align="center" color={NewPalette.grey[500]}>
                {t('topics:startNewConversation')}
              </ZorviTypography>
            )}
            {canCreate && (
              <NewZorviButton
                IconLeft={Plus}
                label={t('topics:addTopic')}
                mode="outlined"
                onPress={() => dispatch(navigation.goToTopics_Add())}
                size="medium"
                testID="Topics_Add"
              />
            )}
          </View>
        }
        contentContainerStyle={styles.list}
        data={rows}
        initialNumToRender={20}
        keyExtractor={keyOf}
        renderItem={({item}) => {
          if (item.kind === 'title') {
            return (
              <ZorviTypography role="heading" style={styles.title} variant="body2-medium">
                {item.title}
              </ZorviTypography>
            )
          }
          if (item.kind === 'more') {
            return (
              <NewZorviButton label={item.label} mode="text" onPress={item.onPress} size="small" />
            )
          }
          return <JoinedThread {...item} onLongPress={setMenuId} />
        }}
        testID={TestId.Topics_ScrollView}
      />
      <TopicContextMenu communityId={communityId} onClose={() => setMenuId('')} threadId={menuId} />
    </>
  )
}

type TopicContextMenuProps = {communityId: string; onClose: () => void; threadId: string}

function TopicContextMenu({communityId, onClose, threadId}: TopicContextMenuProps) {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const userId = useSelector(selectActiveUserId)
  const {name = '', threadType = ''} = useSelector(AllThreadsSelector)[threadId] ?? {}
  const isJoined = useSelector(AllThreadJoinStatesSelector)[threadId] ?? false
  const isHeard = useSelector((state: RootState) =>
    threadNewMessageNotificationsEnabledSelector(state, threadId, threadType),
  )
  const run = (message: string, change: Promise<unknown>) =>
    change.catch((error: unknown) => {
      logger.logError(error, message, {threadId})
      showSnackbar({text: t('shared:genericError'), variant: 'danger'})
    })
  const thread = {communityId, threadId, threadType, userId}
  return (
    <ZorviListMenu
      items={[
        {
          Icon: isHeard ? BellOff : Bell,
          key: 'notifications',
          label: isHeard ? 'Mute' : 'Unmute',
          onPress: () =>
            void run(
              'error updating new message notifications',
              updateNotificationSettingsChatsNewMessagesPerThread({...thread, enabled: !isHeard}),
            ),
        },
        ...(threadType === THREAD_TYPE_ANNOUNCEMENT
          ? []
          : [
              {
                Icon: LogOut,
                key: 'leave',
                label: t('topics:leaveQuietly'),
                onPress: () =>
                  void run('leaving a topic', FirebaseLeaveConversation({...thread, logger})),
              },
            ]),
      ]}
      onDismiss={onClose}
      title={name}
      visible={threadId !== '' && isJoined}
    />
  )
}

const styles = StyleSheet.create({
  foot: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  list: {paddingBottom: 120},
  title: {paddingHorizontal: StyleConstants.SPACING, paddingTop: StyleConstants.SPACING},
})
