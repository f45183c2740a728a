/** The script's timers, and a clock that tests can move forward. */
import type {Realm} from './realm.ts'

type Timer = ReturnType<typeof setTimeout>

const installClock = `ahead => {
  const now = Date.now
  Date.now = () => now() + ahead()
  const construct = (Native, parts, target) =>
    Reflect.construct(Native, parts.length > 0 ? parts : [Native.now()], target)
  globalThis.Date = Date.prototype.constructor = new Proxy(Date, {construct})
}`

/** Duration of a frame in ms. */
const frame = 16

/** Timers that are due while `arePaused` run when it ends. */
export const createTimers = (
  realm: Realm,
  guard: (run: () => void) => () => void,
  arePaused: () => boolean,
) => {
  const clock = {ahead: 0}
  realm.run<(ahead: () => number) => void>(`(${installClock})`)(() => clock.ahead)

  const due = new Map<Timer, () => void>()
  const startWith =
    (plan: (run: () => void, pause?: number) => Timer) => (work: () => void, pause?: number) => {
      const run = guard(work)
      const timer = plan(() => {
        if (arePaused()) due.set(timer, run)
        else run()
      }, pause)
      return timer
    }
  const start = startWith(setTimeout)
  const stop = (timer: Timer) => {
    clearTimeout(timer)
    due.delete(timer)
  }
  return {
    clock,
    functions: {
      cancelAnimationFrame: stop,
      clearInterval: stop,
      clearTimeout: stop,
      requestAnimationFrame: (run: (time: number) => void) =>
        start(() => run(performance.now()), frame),
      setInterval: startWith(setInterval),
      setTimeout: start,
    },
    runDueTimers: () => {
      if (arePaused()) return
      for (const [timer, run] of due) if (due.delete(timer)) run()
    },
  }
}
