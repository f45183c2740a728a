import assert from 'node:assert/strict'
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

test('errors and events of a run reach the services that collect them', async () => {
  const page = await world.openPhone('/', {signedInAs: '+12025550101'})
  await page.getByRole('tab', {name: 'Members'}).click()
  await page.waitForTimeout(3000)
  const address = `http://localhost:${world.ports.functions}/sinks/amplitude`
  const {records} = await (await fetch(address)).json()
  assert.ok(records.length > 0, 'no event arrived')
})
