import {performance} from 'node:perf_hooks'

/**
 * Random histories, played on the local back end in one process: after each step a scene compares what
 * people were told with what became of it. A history that breaks a promise is shortened to the steps
 * that it takes, so that the words alone tell what is wrong.
 */

export type Pick = <Item>(items: readonly Item[]) => Item

/**
 * `kind` tells steps that only differ in a number or a name from others. It is empty where time alone
 * passes, which every fault needs in its own way.
 */
export type Step<Scene> = {kind: string; run: (scene: Scene) => unknown; words: string}

export type Scene = {
  /** the promises that are broken by now, each with what shows it */
  readonly broken: ReadonlyMap<string, string>
  /** Compares all that stands there now with what was promised. */
  watch: () => unknown
}

export type Game<Played extends Scene> = {
  invent: (pick: Pick) => Step<Played>[]
  open: () => Promise<Played>
}

export type Finding = {
  /** how many histories broke it in this way */
  count: number
  fact: string
  promise: string
  seed: number
  words: string[]
}

/** The time of the scene, by which the back end goes, too. */
export const clock = {time: 0}

const pickFrom = (seed: number): Pick => {
  let state = (seed * 7919 + 1) % 2147483647
  return items => {
    state = (state * 48271) % 2147483647
    const item = items[Math.floor((state / 2147483647) * items.length)]
    if (item === undefined) throw new Error('There is nothing to pick from')
    return item
  }
}

/** The first step that breaks a promise, or the wanted one: what breaks later may follow from it. */
async function play<Played extends Scene>(
  {open}: Game<Played>,
  steps: Step<Played>[],
  wanted?: string,
) {
  const scene = await open()
  await scene.watch()
  for (const [index, {run}] of steps.entries()) {
    clock.time += 60_000
    await run(scene)
    await scene.watch()
    const [first] = scene.broken
    const found = wanted === undefined ? first?.[0] : wanted
    const fact = found === undefined ? undefined : scene.broken.get(found)
    if (found !== undefined && fact !== undefined) return {fact, index, promise: found}
  }
  return null
}

/** Leaves out whatever isn't needed to break the promise, first in large pieces. */
async function shorten<Played extends Scene>(
  game: Game<Played>,
  steps: Step<Played>[],
  promise: string,
) {
  let short = steps
  for (let size = Math.max(1, steps.length >> 1); size > 0; size >>= 1) {
    for (let start = 0; start < short.length;) {
      const rest = short.toSpliced(start, size)
      if (await play(game, rest, promise)) short = rest
      else start += size
    }
  }
  return short
}

export type Extent = {firstSeed: number; histories?: number; seconds?: number}

/** Plays one history a seed, and answers in which ways promises broke: the most frequent first. */
export async function findViolations<Played extends Scene>(
  game: Game<Played>,
  {firstSeed, histories = Infinity, seconds = Infinity}: Extent,
) {
  const findings: (Finding & {kinds: Set<string>})[] = []
  const end = performance.now() + seconds * 1000
  const {now} = Date
  Date.now = () => clock.time
  let seed = firstSeed
  try {
    for (; seed < firstSeed + histories && performance.now() < end; seed += 1) {
      const steps = game.invent(pickFrom(seed))
      const broken = await play(game, steps)
      if (!broken) continue
      const {promise} = broken
      const short = await shorten(game, steps.slice(0, broken.index + 1), promise)
      const kinds = new Set(short.flatMap(({kind}) => kind || []))
      // A history that needs all that another one needs has the same cause, as far as a program can tell.
      const known = findings.find(each => each.promise === promise && each.kinds.isSubsetOf(kinds))
      if (known) known.count += 1
      else {
        const fact = (await play(game, short, promise))?.fact ?? broken.fact
        findings.push({count: 1, fact, kinds, promise, seed, words: short.map(({words}) => words)})
      }
    }
  } finally {
    Date.now = now
  }
  return {
    findings: findings.toSorted((one, other) => other.count - one.count),
    played: seed - firstSeed,
  }
}

export const describeFinding = ({count, fact, promise, seed, words}: Finding) =>
  [
    `BROKEN: ${promise}: ${fact} (${count} histories, such as seed ${seed})`,
    ...words.map((line, index) => `  ${index + 1}. ${line}`),
  ].join('\n')
