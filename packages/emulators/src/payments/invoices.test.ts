import type {ServerResponse} from 'node:http'
import type {Exchange} from '../http.ts'
import {openTestWorld} from '../testWorld.ts'
import {createInvoiceHandler} from './invoices.ts'

it.each([
  ['Asia/Tokyo', Date.UTC(2026, 4, 5, 3)],
  // Unknown zones are replaced by the server's own.
  ['Mars/Olympus', new Date(2026, 4, 5, 12).getTime()],
])('shows the payment in the time zone %s', async (timezone, timestampPayment) => {
  const {world} = openTestWorld()
  const payment = {
    amountInCents: 1200,
    communityId: 'sample-runners',
    currency: 'usd',
    timestampPayment,
  }
  world.database.write({
    'communityProfiles/sample-runners/timezone': timezone,
    'stripe/userPayments/sample-member/paid': payment,
  })
  const address = world.database.read<string>('stripe/userPayments/sample-member/paid/invoiceUrl')
  let page = ''
  const response = {end: (text: string) => (page = text), writeHead: () => undefined}
  await createInvoiceHandler(world)({
    path: new URL(address ?? '').pathname,
    request: {headers: {}},
    response: response as unknown as ServerResponse,
  } as Exchange)
  expect(page).toContain('May 5, 2026')
  expect(page).toContain('$12.00')
})
