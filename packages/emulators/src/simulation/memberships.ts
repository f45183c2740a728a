import {DAY, MINUTE} from '../durations.ts'
import type {PickItem, Simulation} from './findViolations.ts'
import {MembershipChecker} from './MembershipChecker.ts'
import {leader, memberNames} from './MembershipState.ts'
import {membershipActions} from './membershipActions.ts'
import type {Action} from './membershipActions.ts'

const repeatByWeight = (actions: readonly Action[]) =>
  actions.flatMap(action => Array<Action>(action.weight).fill(action))

const weightedActions = repeatByWeight(membershipActions)

/** Actions within one day: open checkouts and pending 3-D Secure confirmations expire after that. */
const sameDayKinds = new Set([
  'buys',
  'changes a fee',
  'changes a role',
  'changes a trial',
  'completes 3-D Secure',
  'launches',
  'opens a checkout',
  'saves a card',
  'submits an open checkout',
])
const weightedSameDayActions = weightedActions.filter(({kind}) => sameDayKinds.has(kind))

const createStep = ({isLeaders, kind, ...action}: Action, name: string, pick: PickItem) => {
  const {description, run} = action.createStep(name, pick)
  return {
    description,
    kind,
    run: (state: MembershipChecker) => {
      // Lets the back end process memberships that are due since the last step.
      state.passTime(MINUTE / DAY)
      if (kind) state.currentAction = {by: isLeaders ? leader : name, kind}
      return run(state)
    },
  }
}

const firstActions = membershipActions.filter(
  ({kind}) => kind === 'joins' || kind === 'saves a card',
)
const launch = membershipActions.filter(({kind}) => kind === 'launches')

const createSteps = (pick: PickItem) => {
  // Most steps concern one member, because more faults show when actions affect each other.
  const mainMember = pick(memberNames)
  return [
    ...memberNames.flatMap(name => firstActions.map(action => createStep(action, name, pick))),
    ...launch.map(action => createStep(action, '', pick)),
    ...Array.from({length: 10}, () => createStep(pick(weightedSameDayActions), mainMember, pick)),
    ...Array.from({length: 20}, () =>
      createStep(pick(weightedActions), pick([mainMember, mainMember, ...memberNames]), pick),
    ),
  ]
}

/** Simulates years of a group with paid memberships, while its leader changes plans and roles. */
export const memberships: Simulation<MembershipChecker> = {
  createSteps,
  open: async () => {
    const state = new MembershipChecker()
    await state.open()
    return state
  },
}
