import {registerTriggers} from '../triggers.ts'
import {FunctionError} from '../FunctionError.ts'
import {runFunction} from '../functions/functionsServer.ts'
import {
  confirmIntent,
  createPaymentMethod,
  findIntents,
  readPaymentMethod,
} from '../payments/provider/provider.ts'
import {findTestCard} from '../payments/provider/testCards.ts'
import {personOf} from '../testWorld.ts'
import {World} from '../World.ts'
import {clock} from './histories.ts'

const cards = {
  'a card that fails later': '4000000000000341',
  'a card that always asks': '4000002760003184',
  'a card that asks once': '4000002500003155',
  'a good card': '4242424242424242',
}
export type Card = keyof typeof cards
export const cardNames = Object.keys(cards) as Card[]

/** A refusal is an answer too. */
type Outcome<Answer> = {answer?: Answer; refused?: string}

/** An empty back end, and people who reach it as the app lets them. */
export class SimulatedWorld {
  /** the promises that are broken by now, each with what shows it */
  readonly broken = new Map<string, string>()
  /** Each answer gets lost, and is asked for again. */
  losesAnswers = false
  readonly notices: {line: string; time: number}[] = []
  readonly world = new World({
    print: line => this.notices.push({line, time: clock.time}),
    projectId: 'promises',
  })

  constructor(time: number) {
    clock.time = time
    registerTriggers(this.world, error =>
      this.promise('what follows from a write is done', false, String(error)),
    )
  }

  promise(words: string, isKept: boolean, fact = '') {
    if (!isKept && !this.broken.has(words)) this.broken.set(words, fact)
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

  addPerson(name: string) {
    this.world.accounts.add({displayName: name, userId: name})
    this.write({[`userSettings/${name}`]: {firstName: name, fullName: name}})
  }

  async call<Answer = unknown>(
    userId: string,
    name: string,
    data: object,
  ): Promise<Outcome<Answer>> {
    const run = () => runFunction(name, {data}, {person: personOf(userId), world: this.world})
    try {
      // Whose account is gone asks nothing more.
      if (this.losesAnswers && name !== 'user-deleteAccount') await run()
      const answer = (await run()) as Answer & {error?: string}
      return answer?.error ? {refused: answer.error} : {answer}
    } catch (error) {
      const isRefusal = error instanceof FunctionError && error.code !== 'internal'
      this.promise(`${name} doesn’t fail`, isRefusal, String(error))
      return {refused: String(error)}
    }
  }

  newCard(card: Card) {
    const details = findTestCard(cards[card])
    if (!details) throw new Error(`There is no test card for ${card}`)
    const dated = {...details, expiresMonth: 12, expiresYear: 2040, last4: cards[card].slice(-4)}
    return createPaymentMethod(this.world.database, dated).id
  }

  savedCardId(name: string) {
    return this.read<string>(`stripe/users/${name}/paymentMethod/id`) ?? ''
  }

  /** Whether the saved card can be charged while nobody is there. */
  hasWorkingCard(name: string) {
    const {behaviour} = readPaymentMethod(this.world.database, this.savedCardId(name)) ?? {}
    return behaviour === 'accepted' || behaviour === 'asksOnce'
  }

  /** What the person's device does with a secret. */
  confirm(secret: string, paymentMethodId: string) {
    const {database} = this.world
    const [intent] = findIntents(database, each => each.secret === secret)
    if (!intent) throw new Error('Nothing can be paid with this secret')
    return confirmIntent(database, intent, {paymentMethodId})
  }

  /** The latest notice with such words that somebody got since a time. */
  findNotice(name: string, words: RegExp, since = clock.time) {
    return this.notices.findLast(
      ({line, time}) =>
        time >= since && line.split(':', 1)[0]?.includes(name) === true && words.test(line),
    )?.line
  }
}
