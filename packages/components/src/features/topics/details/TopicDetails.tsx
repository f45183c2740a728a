import {useNavigationState} from '@react-navigation/native'
import Copy from 'lucide-react-native/icons/copy'
import LogOut from 'lucide-react-native/icons/log-out'
import {type ReactNode, useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {getPlaceholderImageType} from '@/features/chat/images/getPlaceholderImageType'
import {PlaceHolderImage} from '@/features/chat/images/PlaceHolderImage'
import {useCopyWithToast} from '@/features/content/benefits/useCopyWithToast'
import {ManageMembers} from '@/features/members/picker/ManageMembers'
import {PrivateBadge} from '@/features/roles/pills/PrivateBadge'
import {RolesWrappingList} from '@/features/roles/pills/RolesWrappingList'
import {useVisibleRoles} from '@/features/roles/useVisibleRoles'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {AllThreadMembersSelector, type ThreadsRootState} from '@/model/chat/threadsSelectors'
import {ChatSubType, ThreadMemberType} from '@/model/chat/threadTypes'
import {useShortLink} from '@/model/data/shortLinks/useShortLink'
import {useMembersListener} from '@/model/members/useGroupMembers'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviTextListItem} from '@/ui/lists/ZorviTextListItem'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ExpandableText} from '@/ui/text/ExpandableText'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {LeaveChatAlert} from './LeaveChatAlert'
import {NewMembersSwitch, NewMessagesSwitch} from './NotificationSwitches'
import {useTopicRights} from './useTopicRights'

/** From this number on, the list of moderators is collapsed. */
const collapseFrom = 6
const maxPictureSize = 480

/** A topic's description, members and notification settings. */
export function TopicDetails() {
  const {t} = useTranslation()
  const {joined, thread = {}} = useContext(ChatScreenContext)
  const {canManage} = useTopicRights(thread)
  const [barHeight, setBarHeight] = useState(0)
  const isPrivate = thread.threadSubType === ChatSubType.PRIVATE
  return (
    <>
      <MobileHeader left={<BackButton />} title={t('topics:topicDetails')} underline />
      <DropShadowScrollView
        contentContainerStyle={{paddingBottom: barHeight + 2 * StyleConstants.SPACING}}
      >
        <ZorviContainer maxWidth="xs" style={styles.content}>
          <TopicPicture thread={thread} />
          <View style={styles.title}>
            <PrivateBadge visible={isPrivate} />
            <ZorviTypography role="heading" variant="title1-bold">
              {thread.name}
            </ZorviTypography>
            {thread.notes ? <ExpandableText>{thread.notes}</ExpandableText> : null}
          </View>
          {!isPrivate && <TopicLink />}
          <TopicRoles thread={thread} />
          <TopicPeople />
          <NewMessagesSwitch />
          <NewMembersSwitch />
          {joined && <LeaveTopic isPrivate={isPrivate} />}
        </ZorviContainer>
      </DropShadowScrollView>
      {canManage && <ManageBar onHeight={setBarHeight} />}
    </>
  )
}

function TopicPicture({thread}: {thread: ThreadRecord}) {
  const {heroImageUrl, threadSubType = '', threadType = ''} = thread
  const [width, setWidth] = useState(0)
  const placeholderType = getPlaceholderImageType(threadSubType, threadType)
  if (!heroImageUrl && placeholderType === 'unknown') return null
  return (
    <View onLayout={({nativeEvent}) => setWidth(nativeEvent.layout.width)} style={styles.picture}>
      {heroImageUrl ? (
        <ZorviImage
          resizeHeight={2 * maxPictureSize}
          resizeWidth={2 * maxPictureSize}
          style={StyleSheet.absoluteFill}
          uri={heroImageUrl}
        />
      ) : (
        <PlaceHolderImage size={width} type={placeholderType} />
      )}
    </View>
  )
}

const Section = ({children, title}: {children: ReactNode; title: string}) => (
  <View style={styles.section}>
    <ZorviTypography role="heading" variant="body1-medium">
      {title}
    </ZorviTypography>
    {children}
  </View>
)

function TopicLink() {
  const {t} = useTranslation()
  const copy = useCopyWithToast()
  const {communityId, threadId} = useContext(ChatScreenContext)
  const link = useShortLink(
    communityId && `${ZorviLinks.Topics_OneTopic(communityId, threadId)}?fdl=1`,
  )
  if (!link) return null
  return (
    <Section title={t('members:inviteMembers')}>
      <FadingPressable
        accessibilityLabel={`${t('shared:copy')}: ${link}`}
        onPress={() => void copy(link, t('topics:linkCopied'))}
        role="button"
        style={styles.link}
        testID="TopicDetails_CopyLink"
      >
        <ZorviTypography color={NewPalette.grey[950]} numberOfLines={1} style={styles.linkText}>
          {link}
        </ZorviTypography>
        <Copy color={NewPalette.fg} size={20} />
      </FadingPressable>
    </Section>
  )
}

function TopicRoles({thread: {communityId = '', roleIds = {}}}: {thread: ThreadRecord}) {
  const {t} = useTranslation()
  const roles = useVisibleRoles(communityId).filter(({id}) => roleIds[id])
  if (roles.length === 0) return null
  return (
    <Section title={t('roles:title')}>
      <RolesWrappingList context="topicDetails" data={roles} />
    </Section>
  )
}

const noMembers = {}

function TopicPeople() {
  const {communityId, onUserPress, threadId} = useContext(ChatScreenContext)
  const members = useSelector(
    (state: ThreadsRootState) => AllThreadMembersSelector(state)[threadId] ?? noMembers,
  )
  // Names and photos come from the group's member records.
  useMembersListener(communityId)
  const userIds = Object.keys(members)
  const isModerator = (userId: string) => members[userId]?.type === ThreadMemberType.MODERATOR
  const moderators = new Set(userIds.filter(isModerator))
  const participants = new Set(userIds.filter(userId => !isModerator(userId)))
  const props = {onMemberPress: onUserPress, showAddMemberInput: false, showRemoveIcon: false}
  return (
    <>
      {moderators.size > 0 && (
        <ManageMembers
          {...props}
          expanded={moderators.size < collapseFrom}
          memberType="threadModerator"
          members={moderators}
        />
      )}
      {participants.size > 0 && (
        <ManageMembers {...props} asModal memberType="threadParticipant" members={participants} />
      )}
    </>
  )
}

function LeaveTopic({isPrivate}: {isPrivate: boolean}) {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()
  const {thread} = useContext(ChatScreenContext)
  const [isLeaving, askToLeave, stopLeaving] = useZorviDialogState()
  return (
    <>
      <ZorviTextListItem
        Icon={LogOut}
        chevron={false}
        color={NewPalette.error.base}
        onPress={askToLeave}
        testID="TopicDetails_Leave"
        title={t(isPrivate ? 'topics:leaveTopic' : 'topics:leaveQuietly')}
      />
      <LeaveChatAlert
        onDismiss={stopLeaving}
        onLeave={navigation.leaveChat}
        thread={thread}
        visible={isLeaving}
      />
    </>
  )
}

function ManageBar({onHeight}: {onHeight: (height: number) => void}) {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()
  const {communityId, threadId} = useContext(ChatScreenContext)
  const isInFeed = useNavigationState(state => state.routes[0]?.name === 'GroupFeedScreen')
  const editor = isInFeed ? ZorviLinks.GroupFeed_ManageTopic : ZorviLinks.Topics_Edit
  return (
    <StickyBottomView onLayout={({nativeEvent}) => onHeight(nativeEvent.layout.height)}>
      <View style={styles.bar}>
        <NewZorviButton
          label={t('topics:manageTopic')}
          mode="outlined"
          onPress={() => navigation.goToDeepLink(editor(communityId, threadId))}
          size="large"
          testID="TopicDetails_Manage"
        />
      </View>
    </StickyBottomView>
  )
}

const styles = StyleSheet.create({
  bar: {padding: StyleConstants.SPACING},
  content: {gap: 24, padding: StyleConstants.SPACING},
  link: {
    ...ViewStyles.Row,
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: 8,
    padding: 14,
  },
  linkText: {flex: 1},
  picture: {
    alignSelf: 'center',
    aspectRatio: 1,
    borderRadius: StyleConstants.ROUNDNESS,
    maxWidth: maxPictureSize,
    minWidth: 200,
    overflow: 'hidden',
    width: '100%',
  },
  section: {gap: 8},
  title: {gap: 4},
})
