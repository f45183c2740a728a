import {spawn} from 'node:child_process'
import {once} from 'node:events'
import {mkdtempSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import {get, ref, set} from 'firebase/database'
import {startOnFreePorts} from './startOnFreePorts.ts'
import {signInAs, withBackEnd} from './testBackEnd.ts'
import {samplePeople} from './world/samplePeople.ts'

withBackEnd()

const {member} = samplePeople

it('keeps people signed in and their data when the process is ended and started again', async () => {
  const dataFolder = mkdtempSync(join(tmpdir(), 'emulators-'))
  // Ports that were free a moment ago.
  const {portOffset: offset, stop} = await startOnFreePorts()
  await stop()
  const run = async () => {
    const server = spawn(process.execPath, [join(__dirname, 'main.ts')], {
      env: {...process.env, EMULATOR_DATA: dataFolder, EMULATOR_PORT_OFFSET: String(offset)},
      stdio: ['ignore', 'pipe', 'inherit'],
    })
    const isRunning = await Promise.race([
      once(server.stdout, 'data').then(() => true),
      once(server, 'exit').then(() => false),
    ])
    if (!isRunning) throw new Error('The back end did not start')
    return async () => {
      server.kill('SIGTERM')
      await once(server, 'exit')
    }
  }
  let end = await run()
  try {
    const {auth, database} = await signInAs(member.userId, offset)
    const bio = `userSettings/${member.userId}/bio`
    await set(ref(database, bio), 'written last')
    await end()
    end = await run()
    await auth.currentUser?.getIdToken(true)
    const other = await signInAs(member.userId, offset)
    expect((await get(ref(other.database, bio))).val()).toBe('written last')
  } finally {
    await end()
    rmSync(dataFolder, {recursive: true})
  }
}, 60_000)
