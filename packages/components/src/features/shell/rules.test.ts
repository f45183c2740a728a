import {readPush} from '@/model/notifications/push/PushNotificationPayload'
import {shouldShowPush} from './shouldShowPush'
import {chooseGate} from './memberGates'
import {nextTree, noTree} from './sessionTree'

it('keeps the screens on sign-in, and replaces them after a sign-out', () => {
  const visitor = nextTree(noTree, 'SIGNED_OUT', '')
  const signingIn = nextTree(visitor, 'SIGNING_IN', '')
  const ann = nextTree(signingIn, 'SIGNED_IN', 'ann')
  expect([signingIn.isShown, ann.key]).toEqual([true, visitor.key])

  const leaving = nextTree(ann, 'SIGNING_OUT', 'ann')
  expect(leaving.isShown).toBe(false)
  expect(nextTree(leaving, 'SIGNED_OUT', '').key).toBe(ann.key + 1)
  // A sign-out also counts if the states in between were never rendered.
  expect(nextTree(ann, 'SIGNED_OUT', '').key).toBe(ann.key + 1)
  expect(nextTree(noTree, 'SIGNING_IN', '').isShown).toBe(false)
})

it('shows a group’s gates in order, and only once the settings are loaded', () => {
  const reasons = {
    hasSettings: true,
    isOnboardingDue: true,
    isPrivateInfoMissing: true,
    isWaiverDue: true,
    showPaywall: true,
  }
  expect(chooseGate(reasons)).toBe('GroupPaywallScreen')
  expect(chooseGate({...reasons, showPaywall: false})).toBe('WaiverScreen')
  expect(chooseGate({...reasons, isWaiverDue: false, showPaywall: false})).toBe(
    'NewMemberOnboardingScreen',
  )
  expect(chooseGate({...reasons, hasSettings: false})).toBe('NewMemberOnboardingScreen')
  expect(chooseGate({...reasons, hasSettings: false, isOnboardingDue: false})).toBeUndefined()
})

const nowhere = {isInDirectChats: false, threadId: ''}

it.each([
  ['of the chat that is open', {threadId: 't1'}, false],
  ['of another chat', {threadId: 't2'}, true],
  ['while direct chats are open', {isInDirectChats: true}, true],
])('decides whether to show a push from a group chat %s', (_, reading, isShown) => {
  const push = {android: {groupId: 't1'}, channelId: 'chatsNewCommunityMessage'}
  expect(shouldShowPush(push, {...nowhere, ...reading})).toBe(isShown)
})

it.each([
  [{channelId: 'chatsNewPrivateMessage'}, false],
  [{data: {threadType: 'chatDirect'}}, false],
  [{channelId: 'eventsNew'}, true],
  [{channelId: 'eventsNew', hideInForeground: true}, false],
])('decides whether to show a push while direct chats are open: %j', (push, isShown) =>
  expect(shouldShowPush(push, {...nowhere, isInDirectChats: true})).toBe(isShown),
)

it.each([
  ['{"id":"1"}', {id: '1'}],
  [{id: '1'}, {id: '1'}],
  ['{broken', undefined],
  [undefined, undefined],
])('reads the push %j', (description, expected) => expect(readPush(description)).toEqual(expected))
