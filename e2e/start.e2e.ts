import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import {openApp} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

test('a member sees the tabs of the last active group, even after a reload', async () => {
  const page = await app.openPhone('/', {signedInAs: '+12025550101'})
  await page.getByRole('tab', {name: 'Members'}).waitFor()
  await page.reload()
  await page.getByRole('tab', {name: 'Members'}).waitFor()
})

test('a changed waiver opens before any tabs show', async () => {
  const page = await app.openPhone('/', {signedInAs: '+12025550102'})
  const waiver = page.getByTestId('Waiver_Continue')
  await waiver.waitFor()
  await page.addInitScript(() => {
    new MutationObserver(() => {
      if (document.querySelector('[role=tab]')) document.title = 'Tabs were seen'
    }).observe(document, {childList: true, subtree: true})
  })
  await page.reload()
  await waiver.waitFor()
  assert.notEqual(await page.title(), 'Tabs were seen')
})

test('the app starts in a browser that blocks storage for the page', async () => {
  const page = await app.openPhone()
  await page.addInitScript(() => {
    Object.defineProperty(globalThis, 'localStorage', {
      get: () => {
        throw new Error('Access is denied for this document')
      },
    })
  })
  await page.reload()
  await page.getByText('Sign In', {exact: true}).waitFor()
})
