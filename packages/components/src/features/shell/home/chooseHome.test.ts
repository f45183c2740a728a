import {type Home, chooseHome} from './chooseHome'

type Case = [string, Partial<Parameters<typeof chooseHome>[0]>, Home | null]

it.each<Case>([
  ['waits until groups and events are known', {target: null, current: null}, null],
  ['keeps the search open when a join request is approved', {target: 'group'}, 'discovery'],
  ['keeps the search open when an event is added', {target: 'events'}, 'discovery'],
  ['shows a group that becomes active', {target: 'group', isGroupEntered: true}, 'group'],
  ['shows the group when Home is opened again', {target: 'group', isReopened: true}, 'group'],
  [
    'leaves the last group when the user is no longer in it',
    {target: 'discovery', current: 'group'},
    'discovery',
  ],
])('%s', (_, situation, expected) => {
  const start = {
    target: 'discovery',
    isGroupEntered: false,
    isReopened: false,
    current: 'discovery',
  } as const
  expect(chooseHome({...start, ...situation})).toBe(expected)
})
