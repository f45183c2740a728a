import type {EventAttendance, EventRecord} from './eventRecords'
import {GetEventWaitlist} from './eventWaitlist'

/** Parties of these sizes, in the order in which they came: "a" first. */
const parties = (...sizes: number[]): EventAttendance =>
  Object.fromEntries(
    sizes.map((size, index) => [
      'abcdef'[index],
      {
        going: 'yes',
        guests: Object.fromEntries(Array.from({length: size - 1}, (_, guest) => [guest, {}])),
        timestampLastModified: index,
      },
    ]),
  )

it.each([
  ['whoever no longer fits waits', 5, [2, 2, 2], 'ab', 'c', 0],
  ['a full event without anybody waiting has a waitlist too', 5, [2, 3], 'ab', '', 0],
  ['nobody overtakes a party that is too large', 10, [4, 8, 1], 'a', 'bc', 0],
  ['no place at all makes everybody wait', 0, [1], '', 'a', 0],
  ['room is left', 4, [2, 1], 'ab', '', 1],
])('%s', (_, attendanceCapacity, sizes, confirmed, waiting, remainingCapacity) =>
  expect(GetEventWaitlist({attendanceCapacity}, parties(...sizes))).toEqual({
    confirmedUserIds: [...confirmed],
    hasWaitlist: remainingCapacity === 0,
    remainingCapacity,
    totalCapacity: attendanceCapacity,
    waitlistUserIds: [...waiting],
  }),
)

it('serves those who came at once in the same order everywhere, and guests with their party', () => {
  const guests = {first: {userId: 'guest'}, second: {fullName: 'No account'}}
  const event: EventRecord = {attendanceCapacity: 1, hostUserIds: {host: true}}
  const attendance: EventAttendance = {
    zoe: {going: 'yes', guests},
    ann: {going: 'yes'},
    host: {going: 'yes'},
    ben: {going: 'maybe'},
  }
  expect(GetEventWaitlist(event, attendance)).toMatchObject({
    confirmedUserIds: ['ann'],
    waitlistUserIds: ['zoe', 'guest'],
  })
})

it('whoever was let in stands with those who came, and takes nobody else along', () => {
  const attendance = parties(1, 1, 2, 1)
  const event = {attendanceCapacity: 1}
  const letIn = {...attendance, c: {...attendance.c, checkedIn: true}}
  expect(GetEventWaitlist(event, letIn)).toMatchObject({
    confirmedUserIds: ['a', 'c'],
    hasWaitlist: true,
    remainingCapacity: 0,
    waitlistUserIds: ['b', 'd'],
  })
})

it('has no waitlist for a canceled event, and no answer before the attendance has come', () => {
  const canceled = GetEventWaitlist({attendanceCapacity: 1, canceled: true}, parties(1, 1))
  expect(canceled).toMatchObject({confirmedUserIds: [], hasWaitlist: false, waitlistUserIds: []})
  expect(GetEventWaitlist({}, undefined)).toBeNull()
})
