import {DAY, MINUTE} from '../durations.ts'
import type {Game, Pick} from './histories.ts'
import {membershipActions} from './membershipActions.ts'
import type {Action} from './membershipActions.ts'
import {leader, memberNames} from './MembershipScene.ts'
import {WatchedMemberships} from './WatchedMemberships.ts'

/** Each kind lies in the hat as often as it should happen. */
const hat = membershipActions.flatMap(happening => Array<Action>(happening.often).fill(happening))

/** What meets while a page, or a bank's question, is open: the bank forgets its own within a day. */
const ofOneDay = new Set([
  'answers the bank',
  'buys',
  'changes a fee',
  'changes a role',
  'changes a trial',
  'launches',
  'presses later',
  'reads',
  'saves a card',
])
const hatOfOneDay = hat.filter(({kind}) => ofOneDay.has(kind))

const make = ({isLeaders, kind, ...happening}: Action, name: string, pick: Pick) => {
  const {run, words} = happening.make(name, pick)
  return {
    kind,
    run: (scene: WatchedMemberships) => {
      // The back end has looked at its clock since the last step.
      scene.pass(MINUTE / DAY)
      if (kind) scene.act = {by: isLeaders ? leader : name, kind}
      return run(scene)
    },
    words,
  }
}

const beginning = membershipActions.filter(({kind}) => kind === 'joins' || kind === 'saves a card')
const launch = membershipActions.filter(({kind}) => kind === 'launches')

const invent = (pick: Pick) => {
  // Most happens to one of them: their steps concern each other.
  const hero = pick(memberNames)
  return [
    ...memberNames.flatMap(name => beginning.map(happening => make(happening, name, pick))),
    ...launch.map(happening => make(happening, '', pick)),
    ...Array.from({length: 10}, () => make(pick(hatOfOneDay), hero, pick)),
    ...Array.from({length: 20}, () => make(pick(hat), pick([hero, hero, ...memberNames]), pick)),
  ]
}

/** Years of a group with paid memberships: who pays, leaves or is exempt, and all that its leader changes. */
export const memberships: Game<WatchedMemberships> = {
  invent,
  open: async () => {
    const scene = new WatchedMemberships()
    await scene.open()
    return scene
  },
}
