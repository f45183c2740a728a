import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {Page} from 'playwright-core'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {control, openApp} from './app.ts'
import {dispatch, storeFirstRenderedState, readState} from './store.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
  // A changed waiver would open instead of the member's home screen.
  app.world.database.write({'eSignDocuments/byCommunity/sample-exchange': null})
})
after(() => app.close())

const {member, visitor} = samplePeople

const waitUntil = async (isTrue: () => Promise<boolean> | boolean, what: string) => {
  const deadline = Date.now() + 60_000
  while (!(await isTrue())) {
    assert.ok(Date.now() < deadline, what)
    await new Promise(resolve => setTimeout(resolve, 50))
  }
}

/** The persisted app state: one "key value" string per entry. */
const readStored = (page: Page) =>
  page.evaluate(async () => {
    const answer = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>(resolve => {
        request.onsuccess = () => resolve(request.result)
      })
    const database = await answer(indexedDB.open('root'))
    const entries = database.transaction('entries').objectStore('entries')
    const [keys, texts] = await Promise.all([
      answer(entries.getAllKeys()),
      answer(entries.getAll()),
    ])
    database.close()
    return keys.map((key, index) => `${String(key)} ${texts[index]}`)
  })

test('after the app was killed during an upload, the upload is marked as failed before the first render', async () => {
  const page = await app.openPhone('/', {signedInAs: member.phoneNumber})
  await page.getByRole('tab', {name: 'Members'}).waitFor()
  const upload = {progressPercent: 0.4, sendState: 2, uploadId: 'finished'}
  await dispatch(page, {payload: upload, type: 'ui/ActionPendingUploadFinished'})
  await dispatch(page, {payload: {uploadId: 'running'}, type: 'ui/ActionPendingUploadStarted'})
  await waitUntil(
    async () => (await readStored(page)).join().includes('"running":1'),
    'The running upload was not stored',
  )
  assert.ok(!(await readStored(page)).some(entry => entry.includes('"auth"')))

  await storeFirstRenderedState(page, 'ui')
  const restarted = await page.context().newPage()
  await page.close()
  await restarted.goto(new URL('/', page.url()).href)
  await restarted.getByRole('tab', {name: 'Members'}).waitFor()
  const uploads = await restarted.evaluate('firstRenderedState.pendingUploadState')
  assert.deepEqual(uploads, {finished: 2, running: 3})
})

test('reloading recovers from an error in the store', async () => {
  const page = await app.openPhone('/', {signedInAs: member.phoneNumber})
  await page.getByRole('tab', {name: 'Members'}).waitFor()
  await dispatch(page, {type: 'ui/TriggerStoreError'})
  await page.getByText('Our apologies!').waitFor()
  await page.reload()
  await page.getByRole('tab', {name: 'Members'}).waitFor()
})

test('a page that was open during an update works on if its host answers with index.html for old scripts', async () => {
  const page = await app.openPhone('/topics/sample-runners', {signedInAs: member.phoneNumber})
  await page.getByRole('tab', {name: 'Activity'}).waitFor()
  const indexPage = await (await page.request.get(new URL('/', page.url()).href)).body()
  await page.route('**/_expo/static/**', route =>
    route.fulfill({body: indexPage, contentType: 'text/html'}),
  )
  const syntaxError = page.waitForEvent('pageerror')
  await page.getByRole('tab', {name: 'Activity'}).click()
  await syntaxError
  await page.getByRole('tab', {name: 'Members'}).click()
  await page.getByPlaceholder('Search members').waitFor()
})

test('joining a group with an outdated app only shows the update prompt, which reloads the page', async () => {
  const page = await app.openPhone('/g/sample-runners', {signedInAs: visitor.phoneNumber})
  await fetch(`http://localhost:${app.ports.functions}/test/outdated`, {
    body: JSON.stringify({name: 'members-joinCommunity', outdated: true}),
    method: 'POST',
  })
  await control(page, 'Discovery_JoinNow').click()
  await control(page, 'AppUpdateModal_UpdateButton').waitFor()
  assert.equal(await page.getByText('App upgrade required').count(), 0)
  assert.equal(await control(page, 'Discovery_JoinError').count(), 0)
  const reload = page.waitForEvent('load')
  await control(page, 'AppUpdateModal_UpdateButton').click()
  await reload
})

test('counters from two devices add up, even if one was offline', async () => {
  const groupId = 'sample-runners'
  const path = `userImpressionsByCommunity/${member.userId}/${groupId}/Community/count`
  const stored = () => Number(app.world.database.read(path))
  const open = () => app.openPhone(`/members/${groupId}`, {signedInAs: member.phoneNumber})
  const before = stored() + 2
  const [offline, online] = await Promise.all([open(), open()])
  await waitUntil(() => stored() === before, 'The two visits were not counted')

  const shown = async () => {
    const {FIELD_COMMUNITY_IMPRESSION_METRICS: metrics} = await readState<{
      FIELD_COMMUNITY_IMPRESSION_METRICS: Record<string, {Community?: {count: number}}>
    }>(offline, 'userEvents')
    return metrics[groupId]?.Community?.count ?? 0
  }
  await waitUntil(async () => (await shown()) >= before, 'The device doesn’t show both visits')
  const shownBefore = await shown()
  const otherGroup = (page: Page) => control(page, 'joined-group-sample-exchange')
  for (const page of [offline, online]) {
    await control(page, 'drawer-button').click()
    await otherGroup(page).waitFor()
  }
  await offline.context().setOffline(true)
  await otherGroup(offline).click()
  await waitUntil(async () => (await shown()) > shownBefore, 'The offline visit was not counted')
  await otherGroup(online).click()
  await waitUntil(() => stored() === before + 1, 'The other device’s visit was not counted')
  await offline.context().setOffline(false)
  await waitUntil(() => stored() === before + 2, 'The offline visit was not sent')
})
