import ClipboardCheck from 'lucide-react-native/icons/clipboard-check'
import Lock from 'lucide-react-native/icons/lock'
import MessageCircle from 'lucide-react-native/icons/message-circle'
import Share from 'lucide-react-native/icons/share'
import Share2 from 'lucide-react-native/icons/share-2'
import SquarePen from 'lucide-react-native/icons/square-pen'
import Users from 'lucide-react-native/icons/users'
import {useContext} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {FeedbackCard} from '@/features/content/feedback/FeedbackCard'
import {InviteMembersMenu} from '@/features/invites/menu/InviteMembersMenu'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectThreadNumUnreadMessages} from '@/model/chat/threadsSelectors'
import {useUserEventFeedbackQuery} from '@/model/content/feedback/FeedbackFirebase'
import type {EventRecord} from '@/model/events/eventRecords'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useEventViewer} from '@/model/events/openEvent/useEventViewer'
import {useTranslation} from '@/translations/useTranslation'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {NewPalette} from '@/ui/look/palette'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'
import {CheckinButton} from '../CheckinButton'
import {InviteZorviUsersForm} from '../InviteZorviUsersForm'
import {PromoteEventButton} from '../promotion/PromoteEventButton'

type EventButtonsProps = {event: EventRecord; onChatPress?: () => void}

/** The buttons on the event page, except registration. */
export function EventButtons({event, onChatPress}: EventButtonsProps) {
  const logger = useLoggingService()
  const [{eventId, isDraft, isStandalone}, change] = useContext(ActiveEventContext)
  const {rsvp, isEventAdmin, isHost, isMember, mayInvite} = useEventViewer()
  const {t} = useTranslation()
  const [isInviting, invite, closeInvite] = useZorviDialogState()
  if (!isMember && !rsvp?.going && !isHost && !isStandalone) return null

  return (
    <>
      <HorizontalSeparator />
      <View style={styles.row}>
        {!event.canceled && (
          <View style={styles.group}>
            {isStandalone && (mayInvite || isDraft) && <InviteButton event={event} />}
            {(mayInvite || isDraft) && (
              <ZorviIconButton
                Icon={Platform.OS === 'android' ? Share2 : Share}
                disabled={isDraft}
                label={t('shared:share')}
                onPress={invite}
                testID={TestId.Event_Invite}
              />
            )}
            {isEventAdmin || isHost ? (
              <ZorviIconButton
                Icon={ClipboardCheck}
                disabled={isDraft}
                label={t('events:attendance')}
                onPress={() => {
                  logger.logEvent(AnalyticsEvent.Events_TakeAttendance, {eventId})
                  change({attendanceModalVisible: true})
                }}
                testID={TestId.Event_AttendanceButton}
              />
            ) : (
              isMember && <CheckinButton testID={TestId.Event_CheckinButton} />
            )}
            <PromoteEventButton disabled={isDraft} />
          </View>
        )}
        <View style={styles.group}>
          {!event.canceled && <FeedbackButton event={event} />}
          <ChatButton onPress={onChatPress} />
        </View>
      </View>
      <InviteMembersMenu context="eventDetails" onDismiss={closeInvite} visible={isInviting} />
    </>
  )
}

function InviteButton({event}: {event: EventRecord}) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [isOpen, open, close] = useZorviDialogState()
  return (
    <>
      <ZorviIconButton
        Icon={Users}
        disabled={event.isDraft}
        label={t('invites:invite')}
        onPress={() => {
          logger.logEvent(AnalyticsEvent.Invite_ZorviUsers, {
            context: 'eventDetails',
            inviteType: 'event',
          })
          open()
        }}
        testID={TestId.InviteMenu_ZorviUsers}
      />
      <InviteZorviUsersForm event={event} onDismiss={close} visible={isOpen} />
    </>
  )
}

function FeedbackButton({event}: {event: EventRecord}) {
  const [{eventId, isDraft, isStandalone}] = useContext(ActiveEventContext)
  const {rsvp, communityId, isHost, userId} = useEventViewer()
  const {data, isSuccess, refetch} = useUserEventFeedbackQuery(eventId, userId)
  const {t} = useTranslation()
  const [isOpen, open, close] = useZorviDialogState()
  const canGiveFeedback = !isHost && !isStandalone && !event.collaborators && !!rsvp?.going
  if (!canGiveFeedback || !isSuccess || data) return null
  return (
    <>
      <ZorviIconButton
        Icon={SquarePen}
        disabled={isDraft}
        label={t('giveFeedback:feedback')}
        onPress={open}
        testID={TestId.Event_ShareFeedback}
      />
      <FeedbackCard
        communityId={communityId}
        event={event}
        onDismiss={() => {
          close()
          void refetch()
        }}
        snackbarConfig={{offset: 80}}
        visible={isOpen}
      />
    </>
  )
}

function ChatButton({onPress}: {onPress?: () => void}) {
  const logger = useLoggingService()
  const [{eventId, isDraft}] = useContext(ActiveEventContext)
  const {hasPermissions} = useEventViewer()
  const unread = useSelector(selectThreadNumUnreadMessages)[eventId] ?? 0
  const {t} = useTranslation()
  return (
    <View>
      <ZorviIconButton
        Icon={MessageCircle}
        disabled={!hasPermissions || isDraft}
        label={t('shared:chat')}
        onPress={() => {
          logger.logEvent(AnalyticsEvent.Event_Chat, {eventId})
          onPress?.()
        }}
        testID={TestId.Event_Chat}
      />
      {hasPermissions && unread > 0 && (
        <GreenBadge containerStyle={styles.badge} size="small" value={unread} />
      )}
      {!hasPermissions && (
        <View style={[styles.badge, styles.lock]}>
          <Lock color={NewPalette.white} size={8} />
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  badge: {position: 'absolute', right: 0, top: -4},
  group: {flexDirection: 'row', flexWrap: 'wrap', gap: 12, justifyContent: 'center'},
  lock: {
    alignItems: 'center',
    backgroundColor: NewPalette.black,
    borderRadius: 8,
    height: 16,
    justifyContent: 'center',
    width: 16,
  },
  // Wraps: with Japanese labels, five buttons don't fit on the smallest phones.
  row: {flexDirection: 'row', flexWrap: 'wrap', gap: 12, justifyContent: 'center'},
})
