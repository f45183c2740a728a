import {ACTION_ADD_MESSAGE_UNSORTED, ThreadStateLoaded} from '@/model/chat/threadsActions'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {ACTION_STORE_COMMUNITY_PHOTO} from '@/model/media/photosActions'
import {type ContentSendStateRecord, SendState} from './sendState'
import {
  ActionCustomClaimsLoaded,
  ActionPendingUploadFinished,
  ActionPendingUploadStarted,
  InAppBadgesChanged,
} from './uiActions'
import {ContentSendStateSelector, selectLocalPhotoUris} from './uiSelectors'
import {UiReducer, type UiState} from './uiSlice'

type Action = Parameters<typeof UiReducer>[1]

const reduce = (...actions: Action[]) =>
  actions.reduce<UiState>(UiReducer, UiReducer(undefined, {type: 'first'}))

describe('the ui slice', () => {
  it('removes the open group’s activity without changing the payload', () => {
    const badges = {communityLastActivity: {g1: 5, g2: 6}, myEvents: 2}
    const state = reduce(ActiveCommunityChanged('g1'), InAppBadgesChanged(badges))
    expect(state.inAppBadges).toEqual({communityLastActivity: {g2: 6}, myEvents: 2})
    expect(badges.communityLastActivity).toEqual({g1: 5, g2: 6})
  })

  it.each([
    [{admin: 'yes'}, {isZorviAdmin: true, sbEnabled: false}],
    [
      {admin: 0, sb: 1},
      {isZorviAdmin: false, sbEnabled: true},
    ],
    [{}, {isZorviAdmin: false, sbEnabled: false}],
  ])('reads the claims %j', (claims, expected) => {
    const state = reduce(ActionCustomClaimsLoaded(claims))
    expect(state).toMatchObject({...expected, isZorviAdminLoading: false})
  })

  it('shows an uploaded photo from the device, and keeps its first URI', () => {
    const message = {media: {m1: {url: 'file:1'}, other: {url: 'file:2'}}}
    const add = ACTION_ADD_MESSAGE_UNSORTED({message, messageId: 'a', threadId: 't'})
    const started = ActionPendingUploadStarted({uploadId: 'm1'})
    const finished = ActionPendingUploadFinished({sendState: SendState.SUCCESS, uploadId: 'm1'})
    const uris = (...actions: Action[]) => selectLocalPhotoUris({ui: reduce(...actions)})
    expect(uris(started, add, finished)).toEqual({m1: 'file:1'})
    expect(uris(add)).toEqual({})
    const store = (localUri: string) =>
      ACTION_STORE_COMMUNITY_PHOTO({communityId: 'g1', localUri, photo: {}, photoId: 'm1'})
    expect(uris(started, store('file:0'), add)).toEqual({m1: 'file:0'})
    expect(uris(store(''))).toEqual({})
  })

  it.each([
    ['is read', 5, 5, SendState.SUCCESS],
    ['has new messages', 5, 4, SendState.UNKNOWN],
  ])(
    'sets the send state of a chat that %s',
    (_, lastActivityTimestamp, lastReadTimestamp, expected) => {
      const chatState = {lastActivityTimestamp, lastReadTimestamp}
      const ui = reduce(ThreadStateLoaded({chatState, threadId: 't'}))
      expect(ContentSendStateSelector({ui}, 't')).toBe(expected)
    },
  )

  it.each<[string, ContentSendStateRecord | undefined, SendState]>([
    ['never written', undefined, SendState.UNKNOWN],
    ['started 179,999 ms ago', {state: 1, timestamp: 1_000_001}, SendState.STARTED],
    ['started 180,000 ms ago', {state: 1, timestamp: 1_000_000}, SendState.ERROR],
    ['started at an unknown time', {state: 1}, SendState.ERROR],
    ['started in the future', {state: 1, timestamp: 2_000_000}, SendState.STARTED],
    ['sent long ago', {state: 2, timestamp: 0}, SendState.SUCCESS],
  ])('resolves the state of a send %s', (_, record, expected) => {
    jest.spyOn(Date, 'now').mockReturnValue(1_180_000)
    const ui = {...reduce(), FIELD_CONTENT_SEND_STATE: record && {m1: record}}
    expect(ContentSendStateSelector({ui}, 'm1')).toBe(expected)
    jest.restoreAllMocks()
  })
})
