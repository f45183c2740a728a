import {describeViolation, findViolations} from './findViolations.ts'
import type {RunOptions} from './findViolations.ts'

/** `npm run simulate events 600 1`: the simulation, the seconds to run, and the first seed. */
const simulations: Record<string, (options: RunOptions) => ReturnType<typeof findViolations>> = {
  access: async options => findViolations((await import('./access.ts')).access, options),
  events: async options => findViolations((await import('./events.ts')).events, options),
  memberships: async options =>
    findViolations((await import('./memberships.ts')).memberships, options),
}

const [name = '', seconds = '120', firstSeed = '1'] = process.argv.slice(2)
const simulate = simulations[name]
if (!simulate) {
  const names = Object.keys(simulations).join(' | ')
  console.log(`Usage: npm run simulate <${names}> [seconds] [first seed]`)
  process.exit(1)
}
const options = {firstSeed: Number(firstSeed), seconds: Number(seconds)}
const {runCount, violations} = await simulate(options)
for (const violation of violations) console.log(`\n${describeViolation(violation)}`)
console.log(`\n${runCount} runs, ${violations.length} different violations`)
process.exit(violations.length > 0 ? 1 : 0)
