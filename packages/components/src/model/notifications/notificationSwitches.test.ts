import {SigningOutAction} from '@/model/auth/authActions'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {
  ACTION_BULK_THREAD_STATE_PER_USER_UPDATED,
  ThreadStateLoaded,
  UserLeftChat,
} from '@/model/chat/threadsActions'
import {
  chatsNewMessageNotificationsEnabledSelector,
  isGroupSwitchedOn,
  threadNewMessageNotificationsEnabledSelector,
} from './notificationSelectors'
import {NotificationsReducer, type NotificationsState} from './notificationsSlice'

const after = (...actions: Parameters<typeof NotificationsReducer>[1][]) =>
  actions.reduce<NotificationsState | undefined>(NotificationsReducer, undefined)!

const isOn = (state: NotificationsState, threadId: string, threadType: string) =>
  threadNewMessageNotificationsEnabledSelector({notifications: state}, threadId, threadType)

const topicsOff = UserSettingsChanged({
  notificationSettings: {chatsNewCommunityMessage: {enabled: false}},
})

it('uses the chat’s own setting, then the default of its type, then the user’s general setting', () => {
  const state = after(
    topicsOff,
    ACTION_BULK_THREAD_STATE_PER_USER_UPDATED([
      ['chosen', {notificationSettings: {newMessages: {enabled: true}}}],
    ]),
  )
  expect(isOn(state, 'chosen', 'communityThread')).toBe(true)
  expect(isOn(state, 'other', 'communityThread')).toBe(false)
  expect(isOn(state, 'group', 'chatGroup')).toBe(false)
  expect(isOn(state, 'direct', 'chatDirect')).toBe(true)

  const chosen = {notificationSettings: {newMessages: {enabled: false}}}
  const muted = NotificationsReducer(
    state,
    ThreadStateLoaded({chatState: chosen, threadId: 'direct'}),
  )
  expect(isOn(muted, 'direct', 'chatDirect')).toBe(false)
  for (const clear of [
    ThreadStateLoaded({chatState: {}, threadId: 'direct'}),
    UserLeftChat('direct'),
  ]) {
    expect(isOn(NotificationsReducer(muted, clear), 'direct', 'chatDirect')).toBe(true)
  }
})

it.each([
  ['settings without any choice, as after a rejected write', UserSettingsChanged({})],
  [
    'settings that contain only another choice',
    UserSettingsChanged({notificationSettings: {emailsAll: false}}),
  ],
  ['a sign-out', SigningOutAction()],
])('resets a setting to its default after %s', (_, action) => {
  const state = after(topicsOff)
  expect(chatsNewMessageNotificationsEnabledSelector({notifications: state})).toBe(false)
  const next = NotificationsReducer(state, action)
  expect(chatsNewMessageNotificationsEnabledSelector({notifications: next})).toBe(true)
})

it.each([
  ['without a record', undefined, true],
  ['with one entry on', {eventsNew: {enabled: true}, eventsUpdated: {enabled: false}}, true],
  ['with none on', {eventsNew: {enabled: false}}, false],
])('reads whether notifications of a group are on, %s', (_, settings, isGroupOn) =>
  expect(isGroupSwitchedOn(settings)).toBe(isGroupOn),
)
