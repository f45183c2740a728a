import type {NotificationSettingsRecord} from '@/model/auth/settings/userSettingsRecord'
import {THREAD_TYPE_DIRECT, THREAD_TYPE_SUPPORT} from '@/model/chat/threadTypes'
import type {NotificationsState} from './notificationsSlice'

export type NotificationsRootState = {notifications: NotificationsState}

type SwitchField = {
  [Field in keyof NotificationsState]: NotificationsState[Field] extends boolean | null
    ? Field
    : never
}[keyof NotificationsState]

/** Whoever has not chosen wants to hear of it. */
const isOn =
  (field: SwitchField) =>
  ({notifications}: NotificationsRootState) =>
    notifications[field] ?? true

export const chatsMentionsNotificationsEnabledSelector = isOn('communityChatsMentionNotifications')
export const chatsNewMembersNotificationsEnabledSelector = isOn('chatNewMemberNotifications')
export const chatsNewMessageNotificationsEnabledSelector = isOn(
  'communityChatNewMessageNotifications',
)
export const communityNewMemberNotificationsEnabledSelector = isOn(
  'communityNewMembersNotifications',
)
export const communityNewTopicNotificationsEnabledSelector = isOn('communityNewTopicNotifications')
export const emailsAllEnabledSelector = isOn('emailsAll')
export const eventDayOfReminderNotificationsEnabledSelector = isOn(
  'eventDayOfReminderNotifications',
)
export const eventNewNotificationsEnabledSelector = isOn('eventNewNotifications')
export const eventUpdatedNotificationsEnabledSelector = isOn('eventUpdatedNotifications')
export const eventWeeklyReminderNotificationsEnabledSelector = isOn(
  'eventWeeklyReminderNotifications',
)

export const selectIndividualChatNewMessageNotifications = ({
  notifications,
}: NotificationsRootState) => notifications.individualChatNewMessageNotifications
export const selectChatNewMemberNotificationsPerThread = ({
  notifications,
}: NotificationsRootState) => notifications.chatNewMemberNotificationsPerThread
export const selectInAppNotifications = ({notifications}: NotificationsRootState) =>
  notifications.inAppNotifications

/** A chat's own switch wins; direct messages are on without one, others follow the person's channel. */
export const threadNewMessageNotificationsEnabledSelector = (
  state: NotificationsRootState,
  threadId: string,
  threadType: string,
) =>
  selectIndividualChatNewMessageNotifications(state)[threadId] ??
  (threadType === THREAD_TYPE_DIRECT ||
    threadType === THREAD_TYPE_SUPPORT ||
    chatsNewMessageNotificationsEnabledSelector(state))

/** Whether a group's pushes count as on: it takes a record without any enabled entry to be off. */
export const isGroupSwitchedOn = (settings: NotificationSettingsRecord | undefined) =>
  !settings ||
  Object.values(settings).some(setting => typeof setting === 'object' && setting.enabled === true)
