import {groupActions} from './rightsActions.ts'
import type {Action} from './rightsActions.ts'
import type {Game, Pick} from './histories.ts'
import {meetingActions} from './rightsMeetings.ts'
import {names} from './RightsBook.ts'
import {WatchedRights} from './WatchedRights.ts'

const week: Action = {
  kind: '',
  make: () => ({run: scene => scene.pass(7), words: 'a week passes'}),
  often: 2,
}

/** Each kind lies in the hat as often as it should happen. */
const hat = [...groupActions, ...meetingActions, week].flatMap(happening =>
  Array<typeof happening>(happening.often).fill(happening),
)

/** Once the events are over, their hosts go without handing them over. */
const comingAndGoing = groupActions.filter(({kind}) => ['joins', 'leaves'].includes(kind))

const invent = (pick: Pick) => {
  // Most happens to one of them, and by those who lead.
  const hero = pick(names)
  const actors = ['Hana', 'Hana', 'Ivo', 'Ivo', ...names]
  const heroes = [...Array<string>(12).fill(hero), ...names]
  const before = Array.from({length: 60}, () => {
    const {kind, make} = pick(hat)
    return {kind, ...make(pick(actors), pick(heroes), pick)}
  })
  const weeks = Array.from({length: 3}, () => ({kind: '', ...week.make('', '', pick)}))
  const after = Array.from({length: 12}, () => {
    const {kind, make} = pick(comingAndGoing)
    return {kind, ...make(pick(actors), pick(names), pick)}
  })
  return [...before, ...weeks, ...after]
}

/** Weeks in two groups: who joins, leaves, leads, is banned or blocked, and what they still see and may do. */
export const rights: Game<WatchedRights> = {
  invent,
  open: async () => {
    const scene = new WatchedRights()
    await scene.open()
    return scene
  },
}
