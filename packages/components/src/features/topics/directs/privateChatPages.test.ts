/*
 * Tests which cursor follows a page and which stored chats a page shows to be absent. A full page
 * has times from 100 upwards; the short one lacks t0, its least active chat, and therefore counts
 * as the last.
 */
import {batchSize, nextCursor, findMissing} from './privateChatPages'

const fullPage = Object.fromEntries(
  Array.from({length: batchSize}, (_, index) => [
    `t${index}`,
    {lastActivityTimestamp: 100 + index},
  ]),
)
const {t0: _, ...shortPage} = fullPage

it('continues after a full page, from its least active chat', () => {
  expect(nextCursor(fullPage)).toEqual({lastActivityTimestamp: 100, threadId: 't0'})
  expect(nextCursor(shortPage)).toBeUndefined()
})

it('finds stored chats that should have been in the page', () => {
  const activeAt = {group: 120, later: 90, missing: 120, newer: 500, t3: 103}
  const threads = Object.fromEntries(
    Object.keys(activeAt).map(id => [
      id,
      {threadType: id === 'group' ? 'chatGroup' : 'chatDirect'},
    ]),
  )
  const cursor = {lastActivityTimestamp: 400, threadId: 'x'}
  const threadType = 'chatDirect'
  const storedChats = {activeAt, threads}
  // The page covers the times between 100 and 400, both excluded. That rules out later (90) and
  // newer (500); group has another type, and t3 is in the page.
  expect(findMissing(fullPage, storedChats, {cursor, threadType})).toEqual(['missing'])
  // A short page is the last one, so it covers all older chats.
  expect(findMissing(shortPage, storedChats, {cursor, threadType})).toEqual(['later', 'missing'])
  // Without a cursor there is no upper limit, so newer is expected in the page too.
  expect(findMissing(fullPage, storedChats, {threadType})).toEqual(['missing', 'newer'])
})
