import {runMigrations} from '../migrations.ts'
import {registerTriggers} from '../triggers.ts'
import {copySamples} from '../testWorld.ts'
import {World} from '../World.ts'
import type {Subscription} from './paymentRecords.ts'
import {processDueMemberships} from './processMemberships.ts'

const [group, payer] = ['sample-choir', 'sample-supporter']
const root = 'stripe/subscriptions'
const [held, next] = ['choir-singer', 'choir-soloist']

type Case = {
  agreed?: Record<string, number>
  assigned?: string
  changes?: Partial<Subscription>
  heldPrice?: number
}

it.each<[string, Case, number]>([
  ['moved from a free plan', {changes: {nextPeriodPriceId: next}, heldPrice: 0}, 3950],
  [
    'moved during the trial',
    {
      agreed: {[held]: 1500, [next]: 1500},
      assigned: next,
      changes: {nextPeriodPriceId: next, status: 'trialing'},
    },
    3950,
  ],
  [
    'who chose another plan during the trial',
    {agreed: {[next]: 500}, changes: {nextPeriodPriceId: next, status: 'trialing'}},
    4450,
  ],
  [
    'whose fee was raised during the trial',
    {agreed: {[next]: 500}, changes: {priceId: next, status: 'trialing'}},
    4450,
  ],
  [
    'whose fee the current version has stored',
    {
      agreed: {[next]: 500},
      assigned: next,
      changes: {
        initiationFees: {[next]: 1500},
        nextPeriodPriceId: next,
        status: 'trialing',
      },
    },
    5450,
  ],
  ['on a trial without a stored fee', {changes: {priceId: next, status: 'trialing'}}, 5450],
  ['who has paid the fee already', {changes: {priceId: next}}, 3950],
])('after an update, charges a member %s what they were told', (_, old, cents) => {
  const world = new World({print: () => undefined, projectId: 'test'})
  copySamples(world)
  const {database} = world
  const plans = `${root}/groupSettings/${group}/membershipPlans`
  const byGroup = `${root}/byGroup/${group}/${payer}`
  database.write({
    [`${plans}/${next}/firstIntervalAdjustment`]: {amountInCents: 1500},
    [`${plans}/${next}/price/amountInCents`]: 3950,
    ...(old.heldPrice !== undefined && {[`${plans}/${held}/price/amountInCents`]: old.heldPrice}),
  })
  const subscription = {...database.read<Subscription>(byGroup)!, ...old.changes}
  const byUser = `${root}/byUser/${payer}/${subscription.id}`
  database.write({
    [byGroup]: subscription,
    [byUser]: subscription,
    [`memberships/agreedFees/${subscription.id}`]: old.agreed,
    [`${root}/membershipPlanAssignments/${group}/${payer}`]: old.assigned,
  })
  // Only from here on does the current version see writes, as after a restart.
  registerTriggers(world, error => {
    throw error
  })
  runMigrations(world)
  const updated = database.read<Subscription>(byGroup)
  runMigrations(world)
  expect(database.read(byGroup)).toEqual(updated)
  expect(database.read(byUser)).toEqual(updated)

  processDueMemberships(world, subscription.currentPeriodEndTimestamp)
  const payments = database.read<Record<string, {amountInCents: number}>>(
    `stripe/userPayments/${payer}`,
  )
  expect(Object.values(payments ?? {}).map(one => one.amountInCents)).toContain(cents)
})
