/*
 * Runs Stripe's own client against the payment fake that the emulators serve over HTTP, covering
 * saved cards, payments, declines and bank authentication. The tests share one emulator world, so
 * each makes the intents or cards it needs. Intents are written straight to the database, and the
 * client then confirms and reads them with their client secret. The last test skips HTTP and calls
 * the provider functions themselves.
 */
import Stripe from 'stripe'
import {startEmulators} from '../../startEmulators.ts'
import {
  attachPaymentMethod,
  confirmIntent,
  createIntent,
  createPaymentMethod,
  readPaymentMethod,
} from './provider.ts'

let emulators: Awaited<ReturnType<typeof startEmulators>>
/** Stripe's own client library checks that the fake is compatible. */
let client: Stripe

beforeAll(async () => {
  emulators = await startEmulators({portOffset: 'any'})
  // Sends the client's requests to the emulators' functions port. Without retries, a failed
  // request reaches the test at once.
  client = new Stripe('pk_test_local', {
    host: '127.0.0.1',
    maxNetworkRetries: 0,
    port: emulators.ports.functions,
    protocol: 'http',
  })
})
afterAll(() => emulators.stop())

/**
 * Without an amount the spread adds nothing, and `createIntent` makes a setup intent, whose id
 * starts with `seti_`.
 */
const makeIntent = (amount?: number) =>
  createIntent(emulators.world.database, {
    customerId: 'cus_test',
    ...(amount !== undefined && {amount, currency: 'usd'}),
  })

const addCard = async (number: string) => {
  const {id} = await client.paymentMethods.create({
    card: {cvc: '123', exp_month: 12, exp_year: 2040, number},
    type: 'card',
  })
  return id
}

const pay = async (number: string) => {
  const {id, secret} = makeIntent(1200)
  const payment_method = await addCard(number)
  const asDevice = {client_secret: secret, payment_method}
  // Not awaited, so that a test can check the rejection itself. It is returned inside an object
  // because an async function would otherwise wait for the promise.
  const confirm = client.paymentIntents.confirm(id, asDevice)
  return {confirm, read: () => client.paymentIntents.retrieve(id, {client_secret: secret})}
}

it('saves a card', async () => {
  const {id, secret} = makeIntent()
  const payment_method = await addCard('4242424242424242')
  const asDevice = {client_secret: secret, payment_method}
  const intent = await client.setupIntents.confirm(id, asDevice)
  expect(intent).toMatchObject({client_secret: secret, payment_method, status: 'succeeded'})
})

it('charges a card once', async () => {
  const {confirm, read} = await pay('5555555555554444')
  const paid = await confirm
  expect(paid).toMatchObject({amount: 1200, currency: 'usd', status: 'succeeded'})
  expect(await read()).toMatchObject({id: paid.id, status: 'succeeded'})
})

it('returns why a card was declined', async () => {
  const {confirm, read} = await pay('4000000000009995')
  await expect(confirm).rejects.toMatchObject({
    code: 'card_declined',
    decline_code: 'insufficient_funds',
    type: 'StripeCardError',
  })
  expect(await read()).toMatchObject({status: 'requires_payment_method'})
})

it.each([
  ['yes', 'succeeded'],
  ['no', 'requires_payment_method'],
])('answering "%s" on the bank’s page changes the status to %s', async (answer, status) => {
  const {confirm, read} = await pay('4000002760003184')
  const {next_action, status: first} = await confirm
  expect(first).toBe('requires_action')
  const page = next_action?.redirect_to_url?.url ?? ''
  expect(await (await fetch(page)).text()).toContain('Complete authentication')
  // The page's URL keeps the client secret in its query, so the body carries only the answer.
  await fetch(page, {body: new URLSearchParams({answer}), method: 'POST'})
  expect(await read()).toMatchObject({next_action: null, status})
})

it('refuses to return an intent without its client secret', async () => {
  const {id} = makeIntent(1200)
  await expect(
    client.paymentIntents.retrieve(id, {client_secret: `${id}_secret_guessed`}),
  ).rejects.toThrow('No such intent')
})

it('doesn’t store card numbers', async () => {
  await addCard('4242424242424242')
  // Searches for ten digits because the last four, `4242`, may be stored.
  expect(JSON.stringify(emulators.world.snapshot().tree)).not.toContain('4242424242')
})

it('refuses another customer’s card, and stores the attempt', () => {
  const {database} = emulators.world
  const {id} = createPaymentMethod(database, {
    behaviour: 'accepted',
    brand: 'visa',
    country: 'US',
    customerId: 'cus_other',
    expiresMonth: 12,
    expiresYear: 2040,
    last4: '4242',
  })
  // The intent belongs to `cus_test` and the card to `cus_other`, so the card is refused, but its
  // id stays on the intent.
  const refused = confirmIntent(database, makeIntent(1200), {paymentMethodId: id})
  expect(refused).toMatchObject({paymentMethodId: id, status: 'requires_payment_method'})
  // Attaching the card to `cus_test` writes nothing, so the owner read next is unchanged.
  attachPaymentMethod(database, id, refused.customerId)
  expect(readPaymentMethod(database, id)?.customerId).toBe('cus_other')
})
