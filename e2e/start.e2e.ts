import {after, before, test} from 'node:test'
import {openWorld} from './app.ts'

let world: Awaited<ReturnType<typeof openWorld>>
before(async () => {
  world = await openWorld()
})
after(() => world.close())

test('a member lands on the tabs of the last active group, also after a reload', async () => {
  const page = await world.openPhone('/', {signedInAs: '+12025550102'})
  await page.getByRole('tab', {name: 'Members'}).waitFor()
  await page.reload()
  await page.getByRole('tab', {name: 'Members'}).waitFor()
})
