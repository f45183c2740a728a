import type {NotificationSettingsRecord} from '@/model/auth/settings/userSettingsRecord'
import {THREAD_TYPE_DIRECT, THREAD_TYPE_SUPPORT} from '@/model/chat/threadTypes'
import type {NotificationsState} from './notificationsSlice'
import {notificationSwitches, type SwitchableChannel} from './notificationSwitches'

export type NotificationsRootState = {notifications: NotificationsState}

/** Notifications are on until the user turns them off. */
export const selectSwitch =
  (channelId: SwitchableChannel) =>
  ({notifications}: NotificationsRootState) =>
    notifications[notificationSwitches[channelId].field] ?? true

/** @public */
export const chatsMentionsNotificationsEnabledSelector = selectSwitch('chatsMentions')
/** @public */
export const chatsNewMembersNotificationsEnabledSelector = selectSwitch('chatsNewMembers')
export const chatsNewMessageNotificationsEnabledSelector = selectSwitch('chatsNewCommunityMessage')
/** @public */
export const communityNewMemberNotificationsEnabledSelector = selectSwitch('communityNewMembers')
/** @public */
export const communityNewTopicNotificationsEnabledSelector = selectSwitch('communityNewTopics')
/** @public */
export const eventDayOfReminderNotificationsEnabledSelector = selectSwitch('eventsDayOfReminder')
/** @public */
export const eventNewNotificationsEnabledSelector = selectSwitch('eventsNew')
/** @public */
export const eventUpdatedNotificationsEnabledSelector = selectSwitch('eventsUpdated')
/** @public */
export const eventWeeklyReminderNotificationsEnabledSelector = selectSwitch('eventsWeeklyReminder')
export const emailsAllEnabledSelector = ({notifications}: NotificationsRootState) =>
  notifications.emailsAll ?? true

export const selectIndividualChatNewMessageNotifications = ({
  notifications,
}: NotificationsRootState) => notifications.individualChatNewMessageNotifications
export const selectChatNewMemberNotificationsPerThread = ({
  notifications,
}: NotificationsRootState) => notifications.chatNewMemberNotificationsPerThread
export const selectInAppNotifications = ({notifications}: NotificationsRootState) =>
  notifications.inAppNotifications

/**
 * The chat's own setting takes precedence. Without one, direct messages are on and other chats
 * follow the user's general setting.
 */
export const threadNewMessageNotificationsEnabledSelector = (
  state: NotificationsRootState,
  threadId: string,
  threadType: string,
) =>
  selectIndividualChatNewMessageNotifications(state)[threadId] ??
  (threadType === THREAD_TYPE_DIRECT ||
    threadType === THREAD_TYPE_SUPPORT ||
    chatsNewMessageNotificationsEnabledSelector(state))

/** A group's notifications are off only if its settings exist and none of them is enabled. */
export const isGroupSwitchedOn = (settings: NotificationSettingsRecord | undefined) =>
  !settings ||
  Object.values(settings).some(setting => typeof setting === 'object' && setting.enabled === true)
