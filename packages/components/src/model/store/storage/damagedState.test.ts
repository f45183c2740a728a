/*
 * Damages each stored entry of a real app state in many ways, one at a time, and starts the store
 * from the result. Only the slice that the entry belongs to may differ from an undamaged start.
 * The same actions are then dispatched and flushed again, to show that the reducers and the
 * storage still work with what was restored.
 */
import {UserProfileChanged} from '@/model/auth/profiles/userProfilesActions'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {CommunityMembersLoaded} from '@/model/groups/groupsActions'
import {persistBlacklist, rootReducer} from '@/model/root/rootReducer'
import {startStore} from '../store'
import {selectStoreError} from '../uiSelectors'
import {createMemoryStoreStorage} from './memoryStoreStorage'

type State = ReturnType<typeof rootReducer>
type Entries = Map<string, string>

const logError = jest.fn()

/**
 * The storage works on the given map itself, so callers find the written entries there after a
 * flush, and must pass a copy to keep the original.
 */
const start = async (entries: Entries) => {
  const started = startStore<State>({
    logError,
    persistBlacklist: persistBlacklist,
    reducer: rootReducer,
    storage: createMemoryStoreStorage(entries),
  })
  if (!started.persistor.isRestored()) {
    await new Promise<void>(resolve => started.persistor.subscribe(resolve))
  }
  return started
}

/** Large enough that some objects get entries of their own. */
const members = Object.fromEntries(
  Array.from({length: 60}, (_, id) => [`m${id}`, {fullName: `Member ${id} ${'x'.repeat(90)}`}]),
)

const updates = [
  UserSettingsChanged({communities: {run: true}, fullName: 'Ada Byron'}),
  UserProfileChanged({profile: {fullName: 'Ann'}, userId: 'ann'}),
  CommunityMembersLoaded({communityId: 'run', members}),
]

const storeSomething = async () => {
  const entries: Entries = new Map()
  const {persistor, store} = await start(entries)
  updates.forEach(action => store.dispatch(action))
  await persistor.flush()
  return entries
}

/** What a full disk, a killed app or another version may do to an entry. */
const damages = (text: string): [damage: string, left: string | null][] => {
  // A page without a list of own entries gets an empty one. Below, a name set to undefined
  // disappears in `JSON.stringify`, and `value && 7` leaves a 0 as it is, because 0 marks a value
  // with entries of its own.
  const [values, ownEntries = []]: [Record<string, unknown>, string[]?] = JSON.parse(text)
  const without = (name: string) => ownEntries.filter(own => own !== name)
  return [
    ['lost', null],
    ['empty', ''],
    ['halved', text.slice(0, text.length / 2)],
    ['of another kind', '0'],
    ['without its list', JSON.stringify([values])],
    ...Object.entries(values).flatMap(([name, value]): [string, string][] => [
      [`without ${name}`, JSON.stringify([{...values, [name]: undefined}, without(name)])],
      [`with ${name} unlisted`, JSON.stringify([values, without(name)])],
      [`with another ${name}`, JSON.stringify([{...values, [name]: value && 7}, without(name)])],
    ]),
  ]
}

it('restores everything but the damaged part of the state', async () => {
  const whole = await storeSomething()
  const first = Object.entries(rootReducer(undefined, {type: 'first'}))
  // The reference is itself restored from storage, so it lacks whatever isn't persisted, just like
  // the damaged starts.
  const expected = (await start(new Map(whole))).store.getState()
  const faults: string[] = []
  for (const [key, text] of whole) {
    // For `root:0:["a","b"]` this is `a`. The path of the root entry is `[]`, which gives
    // undefined, so damage to that entry may not change any slice.
    const [damagedSlice]: string[] = JSON.parse(key.slice(key.indexOf('[')))
    for (const [damage, left] of damages(text)) {
      const addFault = (fault: string) => faults.push(`${key} ${damage}: ${fault}`)
      const entries = new Map(whole)
      if (left === null) entries.delete(key)
      else entries.set(key, left)
      const {persistor, store} = await start(entries)
      for (const [slice, value] of Object.entries(store.getState())) {
        const isWhole = JSON.stringify(value) === JSON.stringify(Reflect.get(expected, slice))
        if (!isWhole && slice !== damagedSlice) addFault(`lost ${slice}`)
      }
      updates.forEach(action => store.dispatch(action))
      await persistor.flush()
      const error = selectStoreError(store.getState())
      if (error) addFault(error.error)
      for (const [slice, fields] of first) {
        // A slice restored in part must still have the fields of its initial state, since reducers
        // and selectors may rely on them.
        const missing = Object.keys(fields).filter(
          field => !Object.hasOwn(Reflect.get(store.getState(), slice), field),
        )
        if (missing.length) addFault(`${slice} lacks ${missing}`)
      }
    }
  }
  // Faults are collected instead of thrown, so one run names every failing combination of entry
  // and damage.
  expect(faults).toEqual([])
})
