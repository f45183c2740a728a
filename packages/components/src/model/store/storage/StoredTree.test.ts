/*
 * Runs StoredTree against a plain map that plays the device's storage: `update` returns changes,
 * `apply` puts them into the map, and a new tree over the same map acts as the next start of the
 * app. Changes must be applied in the order they were returned, since a later update may rewrite
 * or delete the same entry. Damage and killed writes are imitated by altering the map or applying
 * only the first changes. The expected counts depend on the lengths of the generated messages and
 * on the page limits in StoredTree, so changing either can move page boundaries.
 */
import {createNextState} from '@reduxjs/toolkit'
import {StoredTree} from './StoredTree'
import type {EntryChanges} from './StoreStorage'

type Entries = Map<string, string>

/**
 * `count` cuts the changes off after the first few, in the order the tree recorded them, like an
 * app killed during a write.
 */
const apply = (entries: Entries, changes: EntryChanges, count = changes.size) => {
  for (const [key, text] of [...changes].slice(0, count)) {
    if (text === null) entries.delete(key)
    else entries.set(key, text)
  }
}

/**
 * The tree calls this from its own catch blocks, so the error leaves the tree and fails the test.
 */
const failOnUnreadable = (place: string) => {
  throw new Error(`unreadable: ${place}`)
}

const stored = (state: Record<string, unknown>) => {
  const entries: Entries = new Map()
  apply(entries, new StoredTree([], failOnUnreadable).update(state))
  return entries
}

/**
 * Message 7 has 120 characters of text and 145 as JSON, so a page of 4,000 characters holds about
 * 25 such messages.
 */
const message = (id: number) => ({createdAt: id, text: `message ${id} `.repeat(12)})

const messages = (count: number, from = 0) =>
  Object.fromEntries(Array.from({length: count}, (_, id) => [`m${from + id}`, message(from + id)]))

/** A seeded generator: the same numbers in every run. */
const createRandom = (seed: number) => () => {
  // The product stays below 2^53 and is therefore exact. A seed of 0 would stay 0 forever.
  seed = (seed * 48_271) % 2_147_483_647
  return seed / 2_147_483_647
}

describe('StoredTree', () => {
  it('reads back the last written state, with its keys in order, after random changes', () => {
    const random = createRandom(7)
    const entries: Entries = new Map()
    let tree = new StoredTree([], failOnUnreadable)
    let threads: Record<string, Record<string, unknown>> = {}
    let profiles: Record<string, unknown> = {}
    for (let step = 0; step < 1_500; step++) {
      // The quote checks that keys are escaped.
      const thread = `t"${Math.floor(random() * 6)}`
      const name = `x${Math.floor(random() * 400)}`
      const choice = random()
      // The later branches cover both sides of the page limit: a string of up to 4,495 characters
      // stays in its parent's page, while a profile of up to 199 messages can get entries of its
      // own, which must go when a string replaces it.
      if (choice < 0.7)
        threads = {...threads, [thread]: {...threads[thread], [name]: message(step)}}
      else if (choice < 0.8) {
        const {[name]: _, ...rest} = threads[thread] ?? {}
        threads = {...threads, [thread]: rest}
      } else if (choice < 0.97) profiles = {...profiles, [name]: 'long '.repeat(random() * 900)}
      else if (choice < 0.99) profiles = {...profiles, [name]: messages(random() * 200)}
      else {
        const {[thread]: _, ...rest} = threads
        threads = rest
      }
      apply(
        entries,
        tree.update({empty: {}, threads: {held: threads, open: thread}, users: profiles}),
      )
      // Reopens the tree at steps 99, 199 and so on up to 1,499, so 100 updates add up before each
      // comparison.
      if (step % 100 < 99) continue
      tree = new StoredTree(entries, failOnUnreadable)
      const expected = {empty: {}, threads: {held: threads, open: thread}, users: profiles}
      expect(tree.value).toEqual(expected)
      // `toEqual` ignores the order of keys, so it is compared as text.
      expect(JSON.stringify(tree.value.users)).toBe(JSON.stringify(profiles))
    }
    apply(entries, tree.update({empty: {}, threads: {}, users: {}}))
    expect([...entries.values()].join()).not.toContain('message')
    // Only the root entry is left.
    expect(entries.size).toBe(1)
  })

  it('writes one page for a new message, however many are stored', () => {
    const tree = new StoredTree([], failOnUnreadable)
    const held = {t1: messages(5_000), t2: messages(5_000)}
    tree.update({threads: {held}})
    // Unchanged objects keep their identity, which lets the tree skip them. The new key goes to
    // the last page of t1, which holds only m4999 after the first write; a full last page would be
    // split and give more than one change.
    const changes = tree.update({threads: {held: {...held, t1: {...held.t1, m9999: message(9)}}}})
    expect(changes.size).toBe(1)
    expect([...changes.values()].join().length).toBeLessThan(10_000)
  })

  it('drops only the unreadable entry, whichever it is', () => {
    const state = {threads: {held: {t1: messages(100), t2: messages(100)}}, ui: {open: true}}
    const whole = stored(state)
    for (const damagedKey of whole.keys()) {
      const entries = new Map(whole).set(damagedKey, '[{"m1":')
      const reported: string[] = []
      const tree = new StoredTree(entries, place => reported.push(place))
      // Serializing the value parses the lazily read chats, so this must come before the check of
      // `reported`.
      const lost = JSON.stringify(state).length - JSON.stringify(tree.value).length
      expect(reported).toEqual([damagedKey])
      // About half of one chat.
      expect(lost).toBeLessThan(9_000)

      // The tree noted the deletion of the damaged entry while reading, and `update` hands it over
      // here, so the next tree has nothing to report.
      apply(entries, tree.update({...tree.value}))
      expect(new StoredTree(entries, failOnUnreadable).value).toEqual(tree.value)
    }
  })

  it('parses a chat only when it is first read, even if other chats change before', () => {
    const entries = stored({threads: {held: {t1: messages(100), t2: messages(100)}, open: ''}})
    const keyOfT2 = [...entries.keys()].find(key => key.endsWith('["threads","held","t2"]'))!
    const reported: string[] = []
    const tree = new StoredTree(entries.set(keyOfT2, 'damaged'), place => reported.push(place))
    const next = createNextState(tree.value, state => {
      const threads = Object(state.threads)
      threads.open = 't1'
      threads.held.t1.m7.text = 'changed'
    })
    // One change is the page of `threads` with `open`, the other the page of t1 with m7. The page
    // of `held` contains just 0 for each chat, so it needs no write.
    expect(tree.update(next).size).toBe(2)
    expect(reported).toEqual([])
    expect(Object(next.threads).held.t2).toBeDefined()
    // Listing the keys is what finally parses t2.
    expect(Object.keys(Object(next.threads).held.t2).length).toBeLessThan(100)
    expect(reported).toEqual([keyOfT2])
  })

  it('reads single messages without parsing the rest, and keeps returning the same objects', () => {
    const held = {t1: messages(1_000)}
    const {value} = new StoredTree(stored({threads: {held}}), failOnUnreadable)
    const {t1} = Object(Object(value.threads).held)
    // `text` is a key of the messages, not of the chat: a search of the page text finds it, and
    // only the check for an own key rules it out.
    const early = [t1.m7, t1.m999, t1.m1000, t1.text]
    expect(early).toEqual([message(7), message(999), undefined, undefined])
    expect(t1).toEqual(held.t1)
    expect(t1.m7).toBe(early[0])
  })

  it('loses no message when the app is killed between two writes', () => {
    const before = {threads: {held: {t1: messages(10), t2: messages(5)}}}
    const after = {threads: {held: {...before.threads.held, t1: messages(200)}}}
    const changes = new StoredTree(stored(before), failOnUnreadable).update(after)
    expect(changes.size).toBeGreaterThan(3)
    // The page of `threads` is written last. Until then its old text still contains both chats, so
    // the earlier state survives every cut.
    for (let count = 0; count <= changes.size; count++) {
      const entries = stored(before)
      apply(entries, changes, count)
      const tree = new StoredTree(entries, failOnUnreadable)
      expect(tree.value).toMatchObject(before)

      // Pages left over from the unfinished write must be deleted too, or their messages could
      // come back at the next start.
      apply(entries, tree.update({threads: {}}))
      expect(new StoredTree(entries, failOnUnreadable).value).toEqual({threads: {}})
    }
  })

  it('doesn’t restore deleted messages if the app was killed while it split a full page into two', () => {
    const held = messages(60)
    // By the tree's count, the doubled texts take the first page from 3,985 to 5,185. As it isn't
    // the last page, its parts are filled only to 2,000, which gives 7, 10 and 8 messages.
    const grown = Object.entries(held).map(([id, {text}], index) => {
      return [id, {createdAt: index, text: index < 10 ? text.repeat(2) : text}]
    })
    const before = {threads: {held}}
    const changes = new StoredTree(stored(before), failOnUnreadable).update({
      threads: {held: Object.fromEntries(grown)},
    })
    expect(changes.size).toBeGreaterThan(1)
    for (let count = 1; count < changes.size; count++) {
      for (const id of Object.keys(held)) {
        const entries = stored(before)
        apply(entries, changes, count)
        const tree = new StoredTree(entries, failOnUnreadable)
        const {[id]: _, ...rest} = Object(tree.value.threads).held
        expect(Object.keys(rest)).toHaveLength(59)
        // After a cut, a moved message can be in both its new page and the old one. Deleting it
        // must clear both copies, or the old one would reappear.
        apply(entries, tree.update({threads: {held: rest}}))
        expect(new StoredTree(entries, failOnUnreadable).value).toEqual({threads: {held: rest}})
      }
    }
  })

  it('leaves out only values that can’t be written as JSON', () => {
    const entries: Entries = new Map()
    const reported: string[] = []
    const tree = new StoredTree([], place => reported.push(place))
    // `JSON.stringify` throws for a bigint, which is reported, but returns undefined for
    // undefined, which is left out silently.
    apply(entries, tree.update({ui: {big: 1n, missing: undefined, open: true}}))
    expect(reported).toEqual(['["ui","big"]'])
    expect(new StoredTree(entries, failOnUnreadable).value).toEqual({ui: {open: true}})
  })
})
