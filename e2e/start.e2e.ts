import {after, before, test} from 'node:test'
import {openApp} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

test('a member lands on the tabs of the last active group, also after a reload', async () => {
  const page = await app.openPhone('/', {signedInAs: '+12025550102'})
  await page.getByRole('tab', {name: 'Members'}).waitFor()
  await page.reload()
  await page.getByRole('tab', {name: 'Members'}).waitFor()
})
