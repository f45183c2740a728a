import {join} from 'node:path'
import {NotPersistedError} from './persistence/Journal.ts'
import {DataFolderError} from './persistence/openDataFolder.ts'
import {startEmulators} from './startEmulators.ts'
import {samplePeople} from './samples/samplePeople.ts'

const {env} = process
const host = env.EMULATOR_LISTEN ?? '127.0.0.1'
const portOffset = Number(env.EMULATOR_PORT_OFFSET ?? 0)
/** Back ends with different port offsets store their data in different folders. */
const dataFolder =
  env.EMULATOR_DATA ?? join(import.meta.dirname, '../.data', portOffset ? String(portOffset) : '')

try {
  const {ports, stop} = await startEmulators({
    dataFolder,
    host,
    personKey: env.EMULATOR_PERSON_KEY,
    portOffset,
    print: line => console.log(line),
    publicHost: env.EXPO_PUBLIC_EMULATOR_HOST || undefined,
  })
  const {leader, member, supporter, visitor} = samplePeople
  console.log(
    [
      `Local back end on ${host}: sign-in ${ports.auth}, functions ${ports.functions}, database ${ports.database}, storage ${ports.storage}`,
      `Sample accounts (SMS code 123456): ${leader.phoneNumber} leads groups, ${member.phoneNumber} is in two, ${supporter.phoneNumber} pays for one, ${visitor.phoneNumber} is in none`,
      `By e-mail: ${leader.email} with the password "${leader.password}", ${member.email} with the code 123456`,
      `To start over: curl -X POST http://localhost:${ports.functions}/test/reset`,
    ].join('\n'),
  )
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.once(signal, () => void stop().then(() => process.exit(0)))
  }
} catch (error) {
  const isTaken = error instanceof Error && 'code' in error && error.code === 'EADDRINUSE'
  const isExplained = error instanceof DataFolderError || error instanceof NotPersistedError
  console.error(
    isTaken
      ? `${error.message}. Is the local back end running already? EMULATOR_PORT_OFFSET=1000 starts another one.`
      : isExplained
        ? error.message
        : error,
  )
  process.exit(1)
}
