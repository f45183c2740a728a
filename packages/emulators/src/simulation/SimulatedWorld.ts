import {FunctionError} from '../FunctionError.ts'
import {runFunction} from '../functions/functionsServer.ts'
import {
  confirmIntent,
  createPaymentMethod,
  findIntents,
  readPaymentMethod,
  refundIntent,
} from '../payments/provider/provider.ts'
import {findTestCard} from '../payments/provider/testCards.ts'
import {onPaymentsChanged} from '../payments/paymentTriggers.ts'
import {personOf} from '../testWorld.ts'
import {registerTriggers} from '../triggers.ts'
import {World} from '../World.ts'
import {clock} from './findViolations.ts'

const cards = {
  'a card that fails later': '4000000000000341',
  'a card that always requires 3-D Secure': '4000002760003184',
  'a card that requires 3-D Secure once': '4000002500003155',
  'a valid card': '4242424242424242',
}
export type Card = keyof typeof cards
export const cardNames = Object.keys(cards) as Card[]

type CallOutcome<Result> = {error?: string; result?: Result}

/** A back end without sample data, and methods to use it as the app does. */
export class SimulatedWorld {
  /** the invariants violated so far, each with details of its first violation */
  readonly violations = new Map<string, string>()
  /** Simulates lost responses: each call is sent twice. */
  losesResponses = false
  /** the lines printed by the back end, which include e-mails and notifications */
  readonly printed: {line: string; time: number}[] = []
  readonly world = new World({
    print: line => this.printed.push({line, time: clock.time}),
    projectId: 'simulation',
  })

  constructor(time: number) {
    clock.time = time
    registerTriggers(this.world, error =>
      this.check('database triggers don’t fail', false, String(error)),
    )
  }

  /** Records a violation if an invariant doesn't hold. */
  check(invariant: string, holds: boolean, details = '') {
    if (!holds && !this.violations.has(invariant)) this.violations.set(invariant, details)
  }

  read<T>(path: string) {
    return this.world.database.read<T>(path)
  }
  list<T>(path: string) {
    return Object.values(this.read<Record<string, T>>(path) ?? {})
  }
  write(changes: Record<string, unknown>) {
    this.world.database.write(changes)
  }

  addUser(name: string) {
    this.world.accounts.add({displayName: name, userId: name})
    this.write({[`userSettings/${name}`]: {firstName: name, fullName: name}})
  }

  async call<Result = unknown>(
    userId: string,
    name: string,
    data: object,
  ): Promise<CallOutcome<Result>> {
    const run = () => runFunction(name, {data}, {person: personOf(userId), world: this.world})
    try {
      // A deleted account can't repeat the call.
      if (this.losesResponses && name !== 'user-deleteAccount') await run()
      const result = (await run()) as Result & {error?: string}
      return result?.error ? {error: result.error} : {result}
    } catch (error) {
      const isExpected = error instanceof FunctionError && error.code !== 'internal'
      this.check(`${name} has no internal error`, isExpected, String(error))
      return {error: String(error)}
    }
  }

  createCard(card: Card) {
    const details = findTestCard(cards[card])
    if (!details) throw new Error(`There is no test card for ${card}`)
    const dated = {...details, expiresMonth: 12, expiresYear: 2040, last4: cards[card].slice(-4)}
    return createPaymentMethod(this.world.database, dated).id
  }

  getSavedCardId(name: string) {
    return this.read<string>(`stripe/users/${name}/paymentMethod/id`) ?? ''
  }

  /** Whether the saved card can be charged without the user's confirmation. */
  hasWorkingCard(name: string) {
    const {behaviour} = readPaymentMethod(this.world.database, this.getSavedCardId(name)) ?? {}
    return behaviour === 'accepted' || behaviour === 'asksOnce'
  }

  /** Confirms a payment or setup intent, as the Stripe SDK does on the device. */
  confirm(secret: string, paymentMethodId: string) {
    const {database} = this.world
    const [intent] = findIntents(database, each => each.secret === secret)
    if (!intent) throw new Error('No intent has this client secret')
    return confirmIntent(database, intent, {paymentMethodId})
  }

  /** Applies all payments again, as when Stripe repeats its webhooks. */
  repeatWebhooks() {
    const intents = findIntents(this.world.database, () => true)
    const paths = intents.map(({id}) => ['paymentProvider', 'intents', id])
    this.world.journal.runTransaction(() => onPaymentsChanged(this.world, paths))
  }

  /** Refunds the user's latest payment in Stripe's dashboard. */
  refund(name: string, cents?: number) {
    const payment = findIntents(
      this.world.database,
      ({amount, purpose, status}) =>
        purpose?.userId === name && amount !== undefined && status === 'succeeded',
    ).at(-1)
    return payment && refundIntent(this.world.database, payment, cents)
  }

  /** Finds the user's latest notification that matches a pattern. */
  findNotification(name: string, pattern: RegExp, since = clock.time) {
    return this.printed.findLast(
      ({line, time}) =>
        time >= since && line.split(':', 1)[0]?.includes(name) === true && pattern.test(line),
    )?.line
  }
}
