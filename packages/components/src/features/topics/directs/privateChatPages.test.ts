import {batchSize, nextCursor, findMissing} from './privateChatPages'

const fullPage = Object.fromEntries(
  Array.from({length: batchSize}, (_, index) => [
    `t${index}`,
    {lastActivityTimestamp: 100 + index},
  ]),
)
const {t0: _, ...shortPage} = fullPage

it('goes on after a full page, from its least active chat', () => {
  expect(nextCursor(fullPage)).toEqual({lastActivityTimestamp: 100, threadId: 't0'})
  expect(nextCursor(shortPage)).toBeUndefined()
})

it('misses the held chats of a page’s time that it did not bring', () => {
  const activeAt = {group: 120, later: 90, missing: 120, newer: 500, t3: 103}
  const threads = Object.fromEntries(
    Object.keys(activeAt).map(id => [
      id,
      {threadType: id === 'group' ? 'chatGroup' : 'chatDirect'},
    ]),
  )
  const cursor = {lastActivityTimestamp: 400, threadId: 'x'}
  const threadType = 'chatDirect'
  const held = {activeAt, threads}
  expect(findMissing(fullPage, held, {cursor, threadType})).toEqual(['missing'])
  // Nothing comes after a short one.
  expect(findMissing(shortPage, held, {cursor, threadType})).toEqual(['later', 'missing'])
  expect(findMissing(fullPage, held, {threadType})).toEqual(['missing', 'newer'])
})
