import type {EventAttendance, EventRecord} from './eventRecords'
import {GetEventWaitlist} from './eventWaitlist'

/** Attendees with guests, as parties of the given sizes. "a" has registered first. */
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
  ['a party that doesn’t fit is waitlisted', 5, [2, 2, 2], 'ab', 'c', 0],
  ['a full event has a waitlist even if it is empty', 5, [2, 3], 'ab', '', 0],
  ['later parties can’t overtake one that is too large', 10, [4, 8, 1], 'a', 'bc', 0],
  ['everybody is waitlisted if there are no places', 0, [1], '', 'a', 0],
  ['places are left', 4, [2, 1], 'ab', '', 1],
])('%s', (_, attendanceCapacity, sizes, confirmed, waiting, remainingCapacity) =>
  expect(GetEventWaitlist({attendanceCapacity}, parties(...sizes))).toEqual({
    confirmedUserIds: [...confirmed],
    hasWaitlist: remainingCapacity === 0,
    remainingCapacity,
    totalCapacity: attendanceCapacity,
    waitlistUserIds: [...waiting],
  }),
)

it('sorts parties with the same registration time by user id, and keeps guests with their party', () => {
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

it('confirms a checked-in attendee, but nobody else on the waitlist', () => {
  const attendance = parties(1, 1, 2, 1)
  const event = {attendanceCapacity: 1}
  const withCheckIn = {...attendance, c: {...attendance.c, checkedIn: true}}
  expect(GetEventWaitlist(event, withCheckIn)).toMatchObject({
    confirmedUserIds: ['a', 'c'],
    hasWaitlist: true,
    remainingCapacity: 0,
    waitlistUserIds: ['b', 'd'],
  })
})

it('has no waitlist for a canceled event, and returns null until the attendance is loaded', () => {
  const canceled = GetEventWaitlist({attendanceCapacity: 1, canceled: true}, parties(1, 1))
  expect(canceled).toMatchObject({confirmedUserIds: [], hasWaitlist: false, waitlistUserIds: []})
  expect(GetEventWaitlist({}, undefined)).toBeNull()
})
