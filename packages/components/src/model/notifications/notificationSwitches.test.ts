import {SigningOutAction} from '@/model/auth/authActions'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {
  ACTION_BULK_THREAD_STATE_PER_USER_UPDATED,
  ThreadStateLoaded,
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

it('a chat follows its own switch, then its kind, then the person’s channel', () => {
  const state = after(
    topicsOff,
    ACTION_BULK_THREAD_STATE_PER_USER_UPDATED([
      ['kept', {notificationSettings: {newMessages: {enabled: true}}}],
    ]),
  )
  expect(isOn(state, 'kept', 'communityThread')).toBe(true)
  expect(isOn(state, 'other', 'communityThread')).toBe(false)
  expect(isOn(state, 'group', 'chatGroup')).toBe(false)
  expect(isOn(state, 'direct', 'chatDirect')).toBe(true)

  const chosen = {notificationSettings: {newMessages: {enabled: false}}}
  const muted = NotificationsReducer(
    state,
    ThreadStateLoaded({chatState: chosen, threadId: 'direct'}),
  )
  expect(isOn(muted, 'direct', 'chatDirect')).toBe(false)
  const forgotten = NotificationsReducer(
    muted,
    ThreadStateLoaded({chatState: {}, threadId: 'direct'}),
  )
  expect(isOn(forgotten, 'direct', 'chatDirect')).toBe(true)
})

it.each([
  ['the record of a refused first choice', UserSettingsChanged({})],
  ['another choice’s record', UserSettingsChanged({notificationSettings: {emailsAll: false}})],
  ['a sign-out', SigningOutAction()],
])('a choice is gone with %s', (_, action) => {
  const state = after(topicsOff)
  expect(chatsNewMessageNotificationsEnabledSelector({notifications: state})).toBe(false)
  const next = NotificationsReducer(state, action)
  expect(chatsNewMessageNotificationsEnabledSelector({notifications: next})).toBe(true)
})

it.each([
  ['without a record', undefined, true],
  ['with one entry on', {eventsNew: {enabled: true}, eventsUpdated: {enabled: false}}, true],
  ['with none on', {eventsNew: {enabled: false}}, false],
])('a group %s', (_, settings, isGroupOn) => expect(isGroupSwitchedOn(settings)).toBe(isGroupOn))
