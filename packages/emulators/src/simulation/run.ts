import {describeFinding, findViolations} from './histories.ts'
import type {Extent} from './histories.ts'

/** `npm run promises events 600 1`: which game, for how many seconds, and the first seed. */
const games: Record<string, (extent: Extent) => ReturnType<typeof findViolations>> = {
  events: async extent => findViolations((await import('./events.ts')).events, extent),
  memberships: async extent =>
    findViolations((await import('./memberships.ts')).memberships, extent),
  rights: async extent => findViolations((await import('./rights.ts')).rights, extent),
}

const [name = '', seconds = '120', firstSeed = '1'] = process.argv.slice(2)
const play = games[name]
if (!play) {
  console.log(`Which promises? ${Object.keys(games).join(', ')}`)
  process.exit(1)
}
const extent = {firstSeed: Number(firstSeed), seconds: Number(seconds)}
const {findings, played} = await play(extent)
for (const finding of findings) console.log(`\n${describeFinding(finding)}`)
console.log(`\n${played} histories, ${findings.length} ways to break a promise`)
process.exit(findings.length > 0 ? 1 : 0)
