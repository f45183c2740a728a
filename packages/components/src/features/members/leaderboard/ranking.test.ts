import {rankMembers} from './ranking'

it('ranks a month by check-ins, and all time by check-ins plus hosted events', () => {
  const members = {
    ann: {metrics: {allTimeEventAttendanceCount: 3, currentMonthEventAttendanceCount: 3}},
    ben: {metrics: {allTimeEventAttendanceCount: 5, currentMonthEventAttendanceCount: 5}},
    cem: {metrics: {allTimeEventAttendanceCount: 2, allTimeHostCount: 4}},
    dee: {},
    eva: {metrics: {currentMonthEventAttendanceCount: 3}},
  }
  const rank = (mode: 'all' | 'month') => rankMembers(members, mode).map(({id}) => id)
  expect(rank('month')).toEqual(['ben', 'ann', 'eva'])
  expect(rank('all')).toEqual(['cem', 'ben', 'ann'])
})
