import CircleMinus from 'lucide-react-native/icons/circle-minus'
import {useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector, useStore} from 'react-redux'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectUserProfiles} from '@/model/auth/profiles/userProfilesSelectors'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {FirebaseRemoveUserFromGroupChat} from '@/model/chat/participation'
import {
  AllThreadMembersSelector,
  threadInfoLastViewedTimestampSelector,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'
import {THREAD_TYPE_GROUP, ThreadTypeUtils} from '@/model/chat/threadTypes'
import {t} from '@/translations/translate'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {NewPalette} from '@/ui/look/palette'
import {getHitSlop} from '@/ui/look/touchTarget'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {divideMembers} from './divideMembers'

/** The number of other members shown before "Show all" is pressed. */
const collapsedCount = 5
const maxListedMembers = 200

const noMembers = {}

const useMemberNames = (threadId: string) => {
  const members = useSelector(
    (state: ThreadsRootState) => AllThreadMembersSelector(state)[threadId] ?? noMembers,
  )
  const profiles = useSelector(selectUserProfiles)
  const names = Object.fromEntries(
    Object.entries(members).map(([userId, {fullName}]) => [
      userId,
      // Stored profiles are outdated until something listens to them.
      fullName || profiles[userId]?.fullName || '',
    ]),
  )
  return {members, names}
}

/** The members of a private chat, new ones first. */
export function ChatMembers() {
  const {onUserPress, threadId, threadType, userId} = useContext(ChatScreenContext)
  const store = useStore<ThreadsRootState>()
  // Keeps the time of the previous visit, so that new members stay marked during this one.
  const [lastViewedAt] = useState(
    () => threadInfoLastViewedTimestampSelector(store.getState())[threadId] ?? 0,
  )
  const [isCollapsed, setIsCollapsed] = useState(true)
  const [removedId, setRemovedId] = useState('')
  const [isRemoving, askToRemove, stopRemoving] = useZorviDialogState()
  const startRemoving = (memberId: string) => {
    setRemovedId(memberId)
    askToRemove()
  }
  const {members, names} = useMemberNames(threadId)
  const {newIds, otherIds} = divideMembers(members, names, {lastViewedAt, userId})
  const count = newIds.length + otherIds.length
  const isTruncated = isCollapsed && otherIds.length > collapsedCount
  const shownIds = [...newIds, ...(isTruncated ? otherIds.slice(0, collapsedCount) : otherIds)]
  return (
    <View style={styles.list}>
      <ZorviTypography color={NewPalette.grey[950]} role="heading" variant="body2-semibold">
        {t('topics:members', {count})}
      </ZorviTypography>
      {count >= maxListedMembers ? (
        <ZorviTypography>{t('topics:tooMany')}</ZorviTypography>
      ) : (
        shownIds.map((memberId, index) => (
          <MemberListItemCompact
            action={
              threadType === THREAD_TYPE_GROUP &&
              memberId !== userId && (
                <RemoveButton name={names[memberId]} onPress={() => startRemoving(memberId)} />
              )
            }
            fetchUserProfile={!ThreadTypeUtils.IsCommunityBased(threadType)}
            fullName={names[memberId]}
            isNew={index < newIds.length}
            key={memberId}
            onPress={() => onUserPress(memberId)}
            userId={memberId}
          />
        ))
      )}
      {isTruncated && count < maxListedMembers && (
        <NewZorviButton
          label={t('topics:showAll')}
          mode="outlined"
          onPress={() => setIsCollapsed(false)}
          size="small"
          style={styles.showAll}
        />
      )}
      <RemoveDialog
        name={names[removedId] ?? ''}
        onDismiss={stopRemoving}
        userId={removedId}
        visible={isRemoving}
      />
    </View>
  )
}

const RemoveButton = ({name = '', onPress}: {name?: string; onPress: () => void}) => (
  <SimpleIconButton
    Icon={CircleMinus}
    accessibilityLabel={`${t('topics:remove')} ${name}`}
    color={NewPalette.grey[500]}
    onPress={onPress}
    size={20}
    style={styles.remove}
  />
)

type RemoveDialogProps = {
  name: string
  onDismiss: () => void
  userId: string
  visible: boolean
}

function RemoveDialog({name, onDismiss, userId, visible}: RemoveDialogProps) {
  const {threadId} = useContext(ChatScreenContext)
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const remove = async () => {
    try {
      await FirebaseRemoveUserFromGroupChat(threadId, userId, logger)
    } catch (error) {
      logger.logError(error, 'removing a chat member failed', {threadId})
      showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
    }
  }
  return (
    <ZorviDialog
      actions={[
        {label: t('shared:cancel')},
        {
          color: NewPalette.error.base,
          label: t('topics:remove'),
          onPress: () => void remove(),
          testID: 'ChatMembers_Remove',
        },
      ]}
      onDismiss={onDismiss}
      title={name && t('topics:removeTitle', {name})}
      visible={visible}
    />
  )
}

const styles = StyleSheet.create({
  list: {gap: 4},
  remove: {marginLeft: 8 - getHitSlop(20)},
  showAll: {alignSelf: 'flex-start', marginTop: 8},
})
