import {type Home, shownHome} from './shownHome'

type Case = [string, Partial<Parameters<typeof shownHome>[0]>, Home | null]

it.each<Case>([
  ['waits until groups and events are known', {due: null, shown: null}, null],
  ['stays with the search when a group approves', {due: 'group'}, 'discovery'],
  ['stays with the search when an event comes up', {due: 'events'}, 'discovery'],
  ['turns to the group that was entered', {due: 'group', isGroupEntered: true}, 'group'],
  ['turns to the group when it is opened again', {due: 'group', isOpenedAnew: true}, 'group'],
  ['leaves a group that is gone', {due: 'discovery', shown: 'group'}, 'discovery'],
])('%s', (_, situation, expected) => {
  const start = {
    due: 'discovery',
    isGroupEntered: false,
    isOpenedAnew: false,
    shown: 'discovery',
  } as const
  expect(shownHome({...start, ...situation})).toBe(expected)
})
