import {EventChecker} from './EventChecker.ts'
import {guestNames} from './EventState.ts'
import {eventActions} from './eventActions.ts'
import type {PickItem, Simulation} from './findViolations.ts'

const createSteps = (pick: PickItem) => {
  // Most steps concern one guest, because more faults show when actions affect each other.
  const mainGuest = pick(guestNames)
  // Each run leaves out half of the kinds, so that the others occur together more often.
  const chosen = eventActions.filter(({kind}) => kind === '' || pick([true, false]))
  const weighted = chosen.flatMap(action => Array<typeof action>(action.weight).fill(action))
  return Array.from({length: 25}, () => {
    const {createStep, kind} = pick(weighted)
    const {description, run} = createStep(pick([mainGuest, mainGuest, ...guestNames]), pick)
    const processAndRun = (state: EventChecker) => {
      state.processPayments()
      return run(state)
    }
    return {description, kind, run: processAndRun}
  })
}

/** Simulates the registrations for one paid event over months, while hosts change it. */
export const events: Simulation<EventChecker> = {
  createSteps,
  open: async () => {
    const state = new EventChecker()
    await state.open()
    return state
  },
}
