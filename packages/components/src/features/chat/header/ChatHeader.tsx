import Ellipsis from 'lucide-react-native/icons/ellipsis'
import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {PrivateBadge} from '@/features/roles/pills/PrivateBadge'
import {
  selectActiveUserCommunityIds,
  type UserSettingsRootState,
} from '@/model/auth/settings/userSettingsSelectors'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {
  ChatSubType,
  THREAD_TYPE_BENEFIT,
  THREAD_TYPE_COMMUNITY,
  THREAD_TYPE_SUPPORT,
  ThreadTypeUtils,
} from '@/model/chat/threadTypes'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {SharedEventUtils} from '@/model/events/SharedEventUtils'
import {IsSupportCommunity} from '@/model/groups/communitiesSelectors'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useDeviceTimezone} from '@/model/time/useClock'
import {t} from '@/translations/translate'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {AfterFirstFrame} from '@/ui/layout/AfterFirstFrame'
import {NewPalette} from '@/ui/look/palette'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {SkeletonCircle, SkeletonText} from '@/ui/skeletons/skeletons'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ChatImage} from '../images/ChatImage'
import {ChatMenu} from './ChatMenu'

const pictureSize = 50

/** The name and image of the open conversation. Pressing them opens its details. */
export function ChatHeader() {
  const {hasPermission, joined, threadType} = useContext(ChatScreenContext)
  const thread = useShownThread()
  const openDetails = useOpenDetails()
  if (!hasPermission) return null
  const hasMenu = ThreadTypeUtils.IsEvent(threadType) || threadType === THREAD_TYPE_BENEFIT
  return (
    <View style={styles.header}>
      <FadingPressable
        onPress={openDetails}
        role="button"
        style={styles.pressable}
        testID={TestId.Chat_Header}
      >
        {thread ? <ThreadTitle thread={thread} /> : <TitleSkeleton />}
        {thread && !hasMenu && <Ellipsis color={NewPalette.fg} size={24} />}
      </FadingPressable>
      {hasMenu && joined && (
        <AfterFirstFrame>
          <ChatMenu />
        </AfterFirstFrame>
      )}
    </View>
  )
}

/** Users who don't attend an event have no record of its chat, so its name comes from the event. */
const useShownThread = (): ThreadRecord | undefined => {
  const {thread, threadId, threadType} = useContext(ChatScreenContext)
  const [{event}] = useContext(ActiveEventContext)
  return thread ?? (event ? {name: event.name, threadId, threadType} : undefined)
}

const useOpenDetails = () => {
  const navigation = useZorviNavigation()
  const {communityId, threadId, threadType} = useContext(ChatScreenContext)
  return () => {
    if (ThreadTypeUtils.IsEvent(threadType)) {
      navigation.goToEvent({communityId, eventId: threadId, push: true})
    } else if (threadType === THREAD_TYPE_BENEFIT) {
      navigation.goToDeepLink(ZorviLinks.Benefits_Details(communityId, threadId))
    } else navigation.goToChatDetails(threadId)
  }
}

function TitleSkeleton() {
  return (
    <>
      <SkeletonCircle size={pictureSize} />
      <SkeletonText width={180} />
    </>
  )
}

/** Users see a translated "Support"; the support team sees the user's name. */
const useThreadName = ({name, threadType}: ThreadRecord) => {
  const isInSupportTeam = useSelector((state: UserSettingsRootState) =>
    selectActiveUserCommunityIds(state).some(IsSupportCommunity),
  )
  return threadType === THREAD_TYPE_SUPPORT && !isInSupportTeam ? t('topics:support') : name
}

function ThreadTitle({thread}: {thread: ThreadRecord}) {
  const name = useThreadName(thread)
  const [{event}] = useContext(ActiveEventContext)
  const isCanceled = event?.canceled ?? false
  return (
    <>
      <ChatImage size={pictureSize} thread={thread} />
      <View style={styles.texts}>
        <PrivateBadge visible={thread.threadSubType === ChatSubType.PRIVATE} />
        <ZorviTypography numberOfLines={1} role="heading" style={TextStyles.bold}>
          {isCanceled ? SharedEventUtils.NormalizedName(event) : name}
        </ZorviTypography>
        <Subtitle thread={thread} />
      </View>
    </>
  )
}

function Subtitle({thread: {notes, threadType}}: {thread: ThreadRecord}) {
  const [{event}] = useContext(ActiveEventContext)
  const viewerZone = useDeviceTimezone()
  if (event?.canceled) {
    return <GreenBadge containerStyle={styles.badge} size="tiny" value={t('shared:canceled')} />
  }
  const text =
    threadType === THREAD_TYPE_COMMUNITY
      ? notes
      : event?.timestamp &&
        SharedEventUtils.HumanReadableDateAndTime(event.timestamp, viewerZone, event.timezone)
  if (!text) return null
  return (
    <ZorviTypography
      allowFontScaling={false}
      color={NewPalette.grey[500]}
      numberOfLines={1}
      variant="body2-regular"
    >
      {text}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({
  badge: {alignSelf: 'flex-start'},
  header: {...ViewStyles.Row, flex: 1, gap: 8, marginLeft: 8},
  pressable: {...ViewStyles.Row, flex: 1, gap: 10, justifyContent: 'flex-start'},
  texts: {flex: 1},
})
