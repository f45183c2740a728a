import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import {openApp} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const leader = '+12025550101'
const supporter = '+12025550104'
const group = '/groupSettings/sample-choir'

test('the metrics of the last four weeks are consistent and update when a member cancels', async () => {
  const page = await app.openPhone(`${group}/admin`, {signedInAs: leader})
  const card = (name: string) => page.getByRole('button', {exact: true, name})
  await card('$91 Payments, +$25 IN LAST 4 WEEKS').waitFor()
  await card('4 paying members, −2 IN LAST 4 WEEKS').click()
  for (const name of ['4 total paying', '1 retained', '1 returned', '3 new']) {
    await card(name).waitFor()
  }
  await card('6 lost').click()
  await page.getByText('LOST PAYING MEMBERS').waitFor()
  assert.equal(await page.getByText('Ines Castellano').count(), 0)

  const path = '/account/groupSettings/sample-choir/membership'
  const phone = await app.openPhone(path, {signedInAs: supporter})
  await phone.getByTestId('MyMembership_Cancel').click()
  await phone.getByTestId('MyMembership_CancelConfirm').click()
  await phone.getByText('End date').waitFor()

  await card('7 lost').waitFor()
  await card('3 total paying').waitFor()
  await page.getByText('Ines Castellano').waitFor()
})

test('a leader views payments for another period and exports them', async () => {
  const page = await app.openPhone(`${group}/admin`, {signedInAs: leader})
  await page.getByTestId('payments-metric').click()
  await page.getByTestId('revenue').getByText('$91').waitFor()
  await page.getByText('for Voice workshop').waitFor()
  await page.getByTestId('aggregation-period-picker').click()
  await page.getByRole('radio', {name: 'Last 1 week'}).click()
  await page.getByTestId('revenue').getByText('$31').waitFor()
  await page.getByTestId('payments-back-button').click()
  await page.getByText('Export payment data').click()
  await page.getByText('Export finished!').waitFor()
})

test("a leader views a member's insights", async () => {
  const page = await app.openPhone('/members/sample-choir', {signedInAs: leader})
  await page.getByText('Ines Castellano').first().click()
  await page.getByTestId('UserProfile_Menu').last().click()
  await page.getByTestId('UserProfile_Insights').click()
  await page.getByText('$12', {exact: true}).waitFor()
  await page.getByText('Singer', {exact: true}).waitFor()
  await page.getByText('Waiver not configured').click()
  await page.getByTestId('waiver-text-field').waitFor()
})
