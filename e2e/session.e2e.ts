import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {Page} from 'playwright-core'
import {openApp} from './app.ts'
import {readState} from './store.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
  // Removes a changed waiver, which would open instead of the member's home screen.
  app.world.database.write({'eSignDocuments/byCommunity/sample-exchange': null})
})
after(() => app.close())

const read = (path: string): Record<string, unknown> | null => app.world.database.read(path)

const startByEmail = async (page: Page, email: string) => {
  await page.getByText('Sign In', {exact: true}).click()
  await page.getByTestId('Login_OtherLoginOptionsSwitcher').click()
  await page.getByText('Sign in with Email').click()
  await page.getByTestId('Login_EmailInput').fill(email)
  await page.getByTestId('Login_Next').click()
}

const home = (page: Page) => page.getByRole('tab', {name: 'Members'})

test('a new user registers by phone and sees the introduction, and the search for groups after a restart', async () => {
  const page = await app.openPhone()
  await page.getByLabel('Full Name').fill('Ada Byron')
  await page.getByTestId('Login_PhoneNumberInput').fill('2025550177')
  await page.getByTestId('Login_PhoneNumberContinueButton').click()
  const code = page.getByTestId('Login_PhoneNumberVerificationCodeInput-0')
  await code.waitFor()
  await code.fill(app.world.accounts.texts.at(-1)?.code ?? '')
  await page.getByTestId('Introduction_FindGroup').waitFor()

  const userId = app.world.accounts.findByPhoneNumber('+12025550177')?.userId
  const {creationTimestamp, ...settings} = read(`userSettings/${userId}`) ?? {}
  assert.equal(typeof creationTimestamp, 'number')
  const names = {firstName: 'Ada', fullName: 'Ada Byron', lastName: 'Byron'}
  assert.deepEqual(settings, {...names, phoneNumber: '+12025550177'})

  await page.reload()
  await page.getByText('Discover', {exact: true}).first().waitFor()
})

test('a wrong verification code can be overwritten from its first digit', async () => {
  const page = await app.openPhone()
  await page.getByText('Sign In', {exact: true}).click()
  await page.getByTestId('Login_PhoneNumberInput').fill('2025550102')
  await page.getByTestId('Login_PhoneNumberContinueButton').click()
  const box = (place: number) => page.getByTestId(`Login_PhoneNumberVerificationCodeInput-${place}`)
  await box(0).waitFor()
  await page.keyboard.type('123457')
  await page
    .getByText(/Invalid code/)
    .first()
    .waitFor()
  await box(0).focus()
  await page.keyboard.type('123456', {delay: 30})
  await home(page).waitFor()
})

test('signing in with a code from an e-mail works with the correct code only', async () => {
  const page = await app.openPhone()
  await startByEmail(page, 'member@example.com')
  const code = page.getByPlaceholder('e.g. 123456')
  const next = page.getByRole('button', {name: 'Next'})
  await code.fill('111111')
  await next.click()
  await page.getByText(/Double-check your verification code/).waitFor()
  await code.fill('Your code is 123 456.')
  await next.click()
  await home(page).waitFor()
})

test('opening the link from an e-mail elsewhere signs in the waiting device, even after a reload', async () => {
  const page = await app.openPhone()
  await startByEmail(page, 'member@example.com')
  await page.getByPlaceholder('e.g. 123456').waitFor()
  await page.waitForTimeout(500)
  await page.reload()
  await page.getByPlaceholder('e.g. 123456').waitFor()
  await fetch(app.world.accounts.mails.at(-1)?.oobLink ?? '', {method: 'POST'})
  await home(page).waitFor()
})

test('signing out right after signing in leaves no data behind', async () => {
  const page = await app.openPhone('/', {signedInAs: '+12025550101'})
  await home(page).waitFor()
  await page.goto(new URL('/signout', page.url()).href)
  await page.getByLabel('Full Name').waitFor()
  await page.waitForTimeout(6000)
  assert.equal(read('userDevices/sample-leader'), null)
  await page.reload()
  await page.getByLabel('Full Name').waitFor()
})

test('signing out in one tab signs out the others and leaves no data for the next user', async () => {
  const page = await app.openPhone('/', {signedInAs: '+12025550101'})
  await home(page).waitFor()
  const otherTab = await page.context().newPage()
  await otherTab.goto(new URL('/signout', page.url()).href)
  await page.getByText('Sign In', {exact: true}).click()
  await page.getByTestId('Login_PhoneNumberInput').fill('2025550103')
  await page.getByTestId('Login_PhoneNumberContinueButton').click()
  await page.getByTestId('Login_PhoneNumberVerificationCodeInput-0').fill('123456')
  await page.getByTestId('Introduction_FindGroup').waitFor()
  await otherTab.getByTestId('Introduction_FindGroup').waitFor()
  for (const slice of ['communities', 'communityProfiles', 'ui', 'userEvents', 'userProfiles']) {
    const state = JSON.stringify(await readState(page, slice))
    assert.doesNotMatch(state, /sample-garden|sample-leader/, slice)
  }
})
