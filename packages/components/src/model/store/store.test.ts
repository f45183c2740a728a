import {SignedInAction, SigningOutAction} from '@/model/auth/authActions'
import {selectCommunityMembersMaxUpdateTimestamp} from '@/model/groups/communitiesSelectors'
import {
  ActiveCommunityChanged,
  CommunityMembersLoaded,
  MailchimpSettingsLoaded,
} from '@/model/groups/groupsActions'
import {
  persistBlacklist,
  resumePoints,
  rootReducer,
  rootReducerConfig,
} from '@/model/root/rootReducer'
import {AppColdStart, AppReset} from './appActions'
import {ImpressionHappened, UpdateLastSeenAppVersion} from './appStateSlice'
import {SendState} from './sendState'
import {createMemoryStoreStorage} from './storage/memoryStoreStorage'
import type {StoreStorage} from './storage/StoreStorage'
import {trackTabs} from './storage/trackTabs'
import {startStore} from './store'
import {
  ACTION_SET_CONTENT_SEND_STATE,
  ActionPendingUploadFinished,
  ActionPendingUploadStarted,
  StoreErrorOccurred,
  ToggleInviteMembersModal,
} from './uiActions'
import {selectPendingUploadState, selectStoreError} from './uiSelectors'

const logError = jest.fn()

type State = ReturnType<typeof rootReducer>
type OnRestored = Parameters<typeof startStore<State>>[0]['onRestored']

const start = async (storage: StoreStorage, onRestored?: OnRestored) => {
  const actions: string[] = []
  const started = startStore<State>({
    logError,
    onRestored,
    persistBlacklist: persistBlacklist,
    reducer: (state, action) => {
      actions.push(action.type)
      if (action.type === 'x') throw new Error('no')
      return rootReducer(state, action)
    },
    resumePoints,
    storage,
  })
  await new Promise<void>(resolve => started.persistor.subscribe(resolve))
  return {...started, actions}
}

beforeEach(() => logError.mockClear())

describe('the store', () => {
  it('is restored after a restart, with interrupted uploads marked as failed', async () => {
    const entries = new Map<string, string>()
    const first = await start(createMemoryStoreStorage(entries))
    first.store.dispatch(UpdateLastSeenAppVersion('1.2.3'))
    first.store.dispatch(ActionPendingUploadStarted({uploadId: 'running'}))
    first.store.dispatch(
      ActionPendingUploadFinished({sendState: SendState.SUCCESS, uploadId: 'done'}),
    )
    first.store.dispatch(SignedInAction('u1'))
    const settings = {apiKey: 'secret'}
    first.store.dispatch(MailchimpSettingsLoaded({communityId: 'c1', settings}))
    await first.persistor.flush()
    expect([...entries.keys()].join()).not.toContain('auth')
    expect([...entries.values()].join()).not.toContain('secret')

    const second = await start(createMemoryStoreStorage(entries))
    expect(second.store.getState().appState.lastSeenAppVersion).toBe('1.2.3')
    expect(selectPendingUploadState(second.store.getState())).toEqual({
      done: SendState.SUCCESS,
      running: SendState.ERROR,
    })
  })

  it('clears a store error on restart, also one that an older version stored', async () => {
    const entries = new Map([['root:0:["ui"]', '[{"sbEnabled":true,"storeError":{"error":"no"}}]']])
    const first = await start(createMemoryStoreStorage(entries))
    expect(first.store.getState().ui.sbEnabled).toBe(true)
    expect(selectStoreError(first.store.getState())).toBeNull()
    first.store.dispatch(StoreErrorOccurred({action: 'a', error: 'no', payload: ''}))
    await first.persistor.flush()
    const second = await start(createMemoryStoreStorage(entries))
    expect(selectStoreError(second.store.getState())).toBeNull()
  })

  it('loads whole lists of members again after two browser windows have shown different groups', async () => {
    const entries = new Map<string, string>()
    const openWindow = async () => {
      const {persistor, store} = await start(trackTabs(createMemoryStoreStorage(entries)))
      const show = async (communityId: string, size: number) => {
        const member = {fullName: 'x'.repeat(90), updatedAt: 7}
        const members = Object.fromEntries(Array.from({length: size}, (_, id) => [id, member]))
        store.dispatch(CommunityMembersLoaded({communityId, members}))
        await persistor.flush()
      }
      const listLoadedGroups = () =>
        Object.keys(selectCommunityMembersMaxUpdateTimestamp(store.getState()))
      return {listLoadedGroups, persistor, show, store}
    }
    await (await openWindow()).show('run', 60)
    const [first, second] = [await openWindow(), await openWindow()]
    expect(second.listLoadedGroups()).toEqual(['run'])
    await first.show('sing', 9)
    // Replaces the singers, whom this window doesn't know.
    await second.show('walk', 9)
    first.store.dispatch(ActiveCommunityChanged('run'))
    await first.persistor.flush()
    // Reloaded before it has stored anything.
    await openWindow()
    expect((await openWindow()).listLoadedGroups()).toEqual([])
  })

  it('dispatches AppColdStart once, before the first render, also on the first start', async () => {
    const storage = createMemoryStoreStorage()
    const order: string[] = []
    const {actions} = await start(storage, store => {
      order.push('restored')
      store.dispatch(ToggleInviteMembersModal())
    })
    expect(order).toEqual(['restored'])
    expect(actions.slice(-2)).toEqual([AppColdStart.type, ToggleInviteMembersModal.type])
    expect(actions.filter(type => type === AppColdStart.type)).toHaveLength(1)
  })

  it.each([AppReset(), SigningOutAction()])(
    '$type clears the stored data at once',
    async action => {
      const entries = new Map<string, string>()
      const {persistor, store} = await start(createMemoryStoreStorage(entries))
      const sent = {contentId: 'private matter', sendState: SendState.SUCCESS}
      store.dispatch(ACTION_SET_CONTENT_SEND_STATE(sent))
      await persistor.flush()
      expect([...entries.values()].join()).toContain('private matter')
      store.dispatch(action)
      expect([...entries.values()].join()).not.toContain('private matter')
    },
  )

  it('retries a failed write, unless a newer one has replaced it', async () => {
    const entries = new Map<string, string>()
    const memory = createMemoryStoreStorage(entries)
    const outcomes = [Promise.reject(new Error('full')), Promise.resolve()]
    const {persistor, store} = await start({
      ...memory,
      write: async changes => {
        await outcomes.shift()
        await memory.write(changes)
      },
    })
    store.dispatch(UpdateLastSeenAppVersion('1'))
    store.dispatch(ImpressionHappened('prompt'))
    const failing = persistor.flush()
    store.dispatch(UpdateLastSeenAppVersion('2'))
    await Promise.all([failing, persistor.flush()])
    expect(logError).toHaveBeenCalledTimes(1)
    store.dispatch(ToggleInviteMembersModal())
    await persistor.flush()

    const restarted = await start(memory)
    expect(restarted.store.getState().appState.lastSeenAppVersion).toBe('2')
    expect(restarted.store.getState().ui.inviteMembersModalVisible).toBe(true)
  })

  it('starts with the initial state if the stored one can’t be read', async () => {
    const entries = new Map([['root:0:["ui"]', '[{"sbEnabled":true}]']])
    const memory = createMemoryStoreStorage(entries)
    const {persistor, store} = await start({
      ...memory,
      readAll: () => Promise.reject(new Error('no')),
    })
    expect(logError).toHaveBeenCalledTimes(1)
    store.dispatch(UpdateLastSeenAppVersion('1'))
    await persistor.flush()
    const restarted = await start(memory)
    expect(restarted.store.getState().ui.sbEnabled).toBe(false)
    expect(restarted.store.getState().appState.lastSeenAppVersion).toBe('1')
  })

  it.each([
    ['nothing', {type: 'x'}, '""'],
    ['a record', {payload: {count: 2}, type: 'x'}, '{"count":2}'],
  ])('returns the error if a reducer throws, with %s as payload', async (_, action, payload) => {
    const {store} = await start(createMemoryStoreStorage())
    const before = store.getState()
    expect(store.dispatch(action)).toEqual(new Error('no'))
    expect(store.getState().appState).toBe(before.appState)
    expect(selectStoreError(store.getState())).toEqual({
      action: action.type,
      error: 'Error: no',
      payload,
    })
  })

  it('notifies 10 ms after the last action of a burst', async () => {
    const {store} = await start(createMemoryStoreStorage())
    await new Promise(resolve => setTimeout(resolve, 20))
    jest.useFakeTimers()
    const listener = jest.fn()
    const unsubscribe = store.subscribe(listener)
    store.dispatch(ToggleInviteMembersModal())
    jest.advanceTimersByTime(9)
    store.dispatch(ToggleInviteMembersModal())
    jest.advanceTimersByTime(9)
    expect(listener).not.toHaveBeenCalled()
    jest.advanceTimersByTime(1)
    expect(listener).toHaveBeenCalledTimes(1)
    unsubscribe()
    store.dispatch(ToggleInviteMembersModal())
    jest.runAllTimers()
    expect(listener).toHaveBeenCalledTimes(1)
    jest.useRealTimers()
  })

  it('has 28 slices, and resets all but four of them on AppReset', () => {
    const first = rootReducer(undefined, {type: 'first'})
    expect(Object.keys(rootReducerConfig)).toHaveLength(28)
    const filled = Object.fromEntries(Object.keys(first).map(slice => [slice, {filled: true}]))
    const reset = rootReducer(Object.assign({}, first, filled), AppReset())
    const kept = Object.entries(reset).filter(([, slice]) => 'filled' in slice)
    expect(kept.map(([slice]) => slice).sort()).toEqual([
      'appNavigation',
      'emailVerification',
      'experiments',
      'navigation',
    ])
  })
})
