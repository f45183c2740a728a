import {guestNames} from './EventScene.ts'
import {eventActions} from './eventActions.ts'
import type {Game, Pick} from './histories.ts'
import {WatchedEvent} from './WatchedEvent.ts'

const invent = (pick: Pick) => {
  // Most happens to one of them: their steps concern each other.
  const hero = pick(guestNames)
  // Each history leaves out half of what can happen: the rest meets more often.
  const chosen = eventActions.filter(({kind}) => kind === '' || pick([true, false]))
  // Each kind lies in the hat as often as it should happen.
  const hat = chosen.flatMap(happening => Array<typeof happening>(happening.often).fill(happening))
  return Array.from({length: 25}, () => {
    const {kind, make} = pick(hat)
    const {run, words} = make(pick([hero, hero, ...guestNames]), pick)
    const runInTime = (scene: WatchedEvent) => {
      scene.catchUp()
      return run(scene)
    }
    return {kind, run: runInTime, words}
  })
}

/** Months around one paid event: who pays, leaves, waits or hosts, and all that hosts change meanwhile. */
export const events: Game<WatchedEvent> = {
  invent,
  open: async () => {
    const scene = new WatchedEvent()
    await scene.open()
    return scene
  },
}
