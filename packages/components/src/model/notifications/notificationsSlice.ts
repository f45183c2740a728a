import {createAction, createReducer, isAnyOf} from '@reduxjs/toolkit'
import {SigningOutAction} from '@/model/auth/authActions'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import type {NotificationSetting} from '@/model/auth/settings/userSettingsRecord'
import type {ThreadNotificationSettings} from '@/model/chat/chatRecords'
import {
  ACTION_BULK_THREAD_STATE_PER_USER_UPDATED,
  ACTION_THREAD_STATE_PER_USER_UPDATED,
  ThreadStateLoaded,
  UserChatStateBatchLoaded,
  UserLeftChat,
} from '@/model/chat/threadsActions'
import {AppReset} from '@/model/store/appActions'
import type {InAppNotificationRecord} from './inAppNotificationRecord'
import {notificationSwitches, type SwitchField, switchableChannels} from './notificationSwitches'

/** The user's settings are null until loaded, and when never chosen. */
export type NotificationsState = Record<SwitchField, boolean | null> & {
  /** By thread id, like the new messages below; absent if the user never chose. */
  chatNewMemberNotificationsPerThread: Record<string, boolean>
  emailsAll: boolean | null
  inAppNotifications: Record<string, InAppNotificationRecord>
  individualChatNewMessageNotifications: Record<string, boolean>
}

/** In-app banners of the user. Stored ones that are missing stay: a banner ends when it expires or is closed. */
export const Notifications_InApp_Updated = createAction<Record<string, InAppNotificationRecord>>(
  'notifications/Notifications_InApp_Updated',
)

const initialState: NotificationsState = {
  chatNewMemberNotifications: null,
  chatNewMemberNotificationsPerThread: {},
  communityChatNewMessageNotifications: null,
  communityChatsMentionNotifications: null,
  communityNewMembersNotifications: null,
  communityNewTopicNotifications: null,
  emailsAll: null,
  eventDayOfReminderNotifications: null,
  eventNewNotifications: null,
  eventUpdatedNotifications: null,
  eventWeeklyReminderNotifications: null,
  inAppNotifications: {},
  individualChatNewMessageNotifications: {},
}

const storeChoice = (
  choices: Record<string, boolean>,
  threadId: string,
  setting: NotificationSetting | undefined,
) => {
  if (typeof setting?.enabled === 'boolean') choices[threadId] = setting.enabled
  else delete choices[threadId]
}

const storeThreadSettings = (
  state: NotificationsState,
  threadId: string,
  settings: ThreadNotificationSettings | null | undefined,
) => {
  storeChoice(state.individualChatNewMessageNotifications, threadId, settings?.newMessages)
  storeChoice(state.chatNewMemberNotificationsPerThread, threadId, settings?.newMembers)
}

export const NotificationsReducer = createReducer(initialState, builder =>
  builder
    .addCase(UserSettingsChanged, (state, {payload: {notificationSettings = {}}}) => {
      // The payload contains all settings: a missing one was never chosen, or its write was
      // rejected.
      for (const channelId of switchableChannels) {
        const setting = notificationSettings[channelId]
        const isOn = typeof setting === 'object' ? setting.enabled : undefined
        state[notificationSwitches[channelId].field] = typeof isOn === 'boolean' ? isOn : null
      }
      const {emailsAll} = notificationSettings
      state.emailsAll = typeof emailsAll === 'boolean' ? emailsAll : null
    })
    .addCase(ThreadStateLoaded, (state, {payload: {chatState, threadId}}) =>
      storeThreadSettings(state, threadId, chatState.notificationSettings),
    )
    .addCase(UserChatStateBatchLoaded, (state, {payload: {chatStates}}) => {
      for (const [threadId, chatState] of Object.entries(chatStates)) {
        storeThreadSettings(state, threadId, chatState.notificationSettings)
      }
    })
    .addCase(UserLeftChat, (state, {payload: threadId}) =>
      storeThreadSettings(state, threadId, null),
    )
    .addCase(ACTION_THREAD_STATE_PER_USER_UPDATED, (state, {payload: {threadId, threadState}}) =>
      storeThreadSettings(state, threadId, threadState.notificationSettings),
    )
    .addCase(ACTION_BULK_THREAD_STATE_PER_USER_UPDATED, (state, {payload}) => {
      for (const [threadId, threadState] of payload) {
        storeThreadSettings(state, threadId, threadState.notificationSettings)
      }
    })
    .addCase(Notifications_InApp_Updated, (state, {payload}) => {
      for (const [id, record] of Object.entries(payload)) {
        state.inAppNotifications[id] = {...record, id}
      }
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
