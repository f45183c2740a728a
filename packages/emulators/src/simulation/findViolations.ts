import {performance} from 'node:perf_hooks'

/**
 * Runs random sequences of user actions on a back end in this process, and checks invariants after each
 * step. A sequence that violates an invariant is reduced to the steps that are needed to reproduce it.
 */

/** Picks a random item. The picks of a run only depend on its seed. */
export type PickItem = <Item>(items: readonly Item[]) => Item

/**
 * `kind` groups steps that only differ in their parameters. Violations that need the same kinds of steps are
 * reported once. It is empty for steps that only let time pass.
 */
export type Step<State> = {description: string; kind: string; run: (state: State) => unknown}

export type CheckedState = {
  checkInvariants: () => unknown
  /** the invariants violated so far, each with details of its first violation */
  readonly violations: ReadonlyMap<string, string>
}

export type Simulation<State extends CheckedState> = {
  createSteps: (pick: PickItem) => Step<State>[]
  open: () => Promise<State>
}

export type Violation = {
  /** the number of runs with this violation */
  count: number
  details: string
  invariant: string
  seed: number
  /** the descriptions of the steps */
  steps: string[]
}

/** The simulated time, which `Date.now()` returns during a simulation. `open` sets the start. */
export const clock = {time: 0}

const createPick = (seed: number): PickItem => {
  let state = (seed * 7919 + 1) % 2147483647
  return items => {
    state = (state * 48271) % 2147483647
    const item = items[Math.floor((state / 2147483647) * items.length)]
    if (item === undefined) throw new Error('There are no items to pick from')
    return item
  }
}

/**
 * Runs the steps until the wanted invariant is violated, or until the first violation: later ones can be
 * consequences of it.
 */
async function runSteps<State extends CheckedState>(
  {open}: Simulation<State>,
  steps: Step<State>[],
  wanted?: string,
) {
  const state = await open()
  await state.checkInvariants()
  for (const [index, {run}] of steps.entries()) {
    clock.time += 60_000
    await run(state)
    await state.checkInvariants()
    const [first] = state.violations
    const invariant = wanted === undefined ? first?.[0] : wanted
    const details = invariant === undefined ? undefined : state.violations.get(invariant)
    if (invariant !== undefined && details !== undefined) return {details, index, invariant}
  }
  return null
}

/** Removes the steps that aren't needed to violate the invariant, large groups of steps first. */
async function reduceSteps<State extends CheckedState>(
  simulation: Simulation<State>,
  steps: Step<State>[],
  invariant: string,
) {
  let reduced = steps
  for (let size = Math.max(1, steps.length >> 1); size > 0; size >>= 1) {
    for (let start = 0; start < reduced.length;) {
      const rest = reduced.toSpliced(start, size)
      if (await runSteps(simulation, rest, invariant)) reduced = rest
      else start += size
    }
  }
  return reduced
}

export type RunOptions = {firstSeed: number; runs?: number; seconds?: number}

/**
 * Runs the simulation with one seed after the other. Returns the different violations, most frequent first.
 */
export async function findViolations<State extends CheckedState>(
  simulation: Simulation<State>,
  {firstSeed, runs = Infinity, seconds = Infinity}: RunOptions,
) {
  const violations: (Violation & {kinds: Set<string>})[] = []
  const end = performance.now() + seconds * 1000
  const {now} = Date
  Date.now = () => clock.time
  let seed = firstSeed
  try {
    for (; seed < firstSeed + runs && performance.now() < end; seed += 1) {
      const steps = simulation.createSteps(createPick(seed))
      const violation = await runSteps(simulation, steps)
      if (!violation) continue
      const {invariant} = violation
      const reduced = await reduceSteps(simulation, steps.slice(0, violation.index + 1), invariant)
      const kinds = new Set(reduced.flatMap(({kind}) => kind || []))
      // A violation that needs all kinds of steps of a known one probably has the same cause.
      const similar = violations.find(
        each => each.invariant === invariant && each.kinds.isSubsetOf(kinds),
      )
      if (similar) similar.count += 1
      else {
        const details =
          (await runSteps(simulation, reduced, invariant))?.details ?? violation.details
        const descriptions = reduced.map(({description}) => description)
        violations.push({count: 1, details, invariant, kinds, seed, steps: descriptions})
      }
    }
  } finally {
    Date.now = now
  }
  return {
    runCount: seed - firstSeed,
    violations: violations.toSorted((one, other) => other.count - one.count),
  }
}

export const describeViolation = ({count, details, invariant, seed, steps}: Violation) =>
  [
    `Invariant violated: ${invariant}`,
    ...(details ? [`  Details: ${details}`] : []),
    `  Seed: ${seed}${count > 1 ? ` (${count} runs in total)` : ''}`,
    '  Steps:',
    ...steps.map((step, index) => `  ${index + 1}. ${step}`),
  ].join('\n')
