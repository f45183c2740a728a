import type {LoggingService} from '@/model/analytics/LoggingService'
import {signInLeader, startTestBackEnd} from '@/model/data/testBackEnd'
import {samplePeople} from '@emulators/samples/samplePeople'
import {FirebaseUpdateThread} from './FirebaseUpdateThread'

let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>
beforeAll(async () => {
  backEnd = await startTestBackEnd()
  await signInLeader()
})
afterAll(() => backEnd.stop())

it('rejects a save that would overwrite a later change, and keeps fields that it does not contain', async () => {
  const {database} = backEnd.world
  const path = 'communities/sample-runners/communityThreads/sample-saturdays'
  const save = (name: string, base: string) =>
    FirebaseUpdateThread({
      baseValues: {name: base},
      communityId: 'sample-runners',
      logger: {logEvent: () => undefined} as unknown as LoggingService,
      name,
      threadId: 'sample-saturdays',
      threadType: 'communityThread',
      userId: samplePeople.leader.userId,
    })
  await save('Routes', 'Saturday routes')
  database.write({[`${path}/name`]: 'Sunday routes', [`${path}/notes`]: 'By another leader'})
  const late = save('Our routes', 'Routes')
  await expect(late).rejects.toMatchObject({details: {reason: 'changed-meanwhile'}})
  expect(database.read(`${path}/name`)).toBe('Sunday routes')
  await save('Our routes', 'Sunday routes')
  expect(database.read(path)).toMatchObject({name: 'Our routes', notes: 'By another leader'})
})
