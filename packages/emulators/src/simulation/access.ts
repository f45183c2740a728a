import {AccessChecker} from './AccessChecker.ts'
import {userNames} from './AccessModel.ts'
import {chatAndEventActions} from './chatAndEventActions.ts'
import type {PickItem, Simulation} from './findViolations.ts'
import {groupActions} from './groupActions.ts'
import type {Action} from './groupActions.ts'

const passWeek: Action = {
  createStep: () => ({description: 'a week passes', run: state => state.passTime(7)}),
  kind: '',
  weight: 2,
}

const weightedActions = [...groupActions, ...chatAndEventActions, passWeek].flatMap(action =>
  Array<typeof action>(action.weight).fill(action),
)

/** After the events, when hosts leave without handing them over. */
const finalActions = groupActions.filter(({kind}) => ['joins', 'leaves'].includes(kind))

const createSteps = (pick: PickItem) => {
  // Most steps concern one user, and most are done by leaders.
  const mainUser = pick(userNames)
  const actors = ['Hana', 'Hana', 'Ivo', 'Ivo', ...userNames]
  const targets = [...Array<string>(12).fill(mainUser), ...userNames]
  const before = Array.from({length: 60}, () => {
    const {createStep, kind} = pick(weightedActions)
    return {kind, ...createStep(pick(actors), pick(targets), pick)}
  })
  const weeks = Array.from({length: 3}, () => ({kind: '', ...passWeek.createStep('', '', pick)}))
  const after = Array.from({length: 12}, () => {
    const {createStep, kind} = pick(finalActions)
    return {kind, ...createStep(pick(actors), pick(userNames), pick)}
  })
  return [...before, ...weeks, ...after]
}

/** Simulates weeks in two groups, and checks what each user can read and do. */
export const access: Simulation<AccessChecker> = {
  createSteps,
  open: async () => {
    const state = new AccessChecker()
    await state.open()
    return state
  },
}
