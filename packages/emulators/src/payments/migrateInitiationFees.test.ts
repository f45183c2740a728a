import {runMigrations} from '../migrations.ts'
import {registerTriggers} from '../triggers.ts'
import {copySamples} from '../testWorld.ts'
import {World} from '../World.ts'
import type {Subscription} from './paymentRecords.ts'
import {processDueMemberships} from './processMemberships.ts'

const [group, payer] = ['sample-choir', 'sample-supporter']
const root = 'stripe/subscriptions'
const [currentPlan, nextPlan] = ['choir-singer', 'choir-soloist']

type Case = {
  oldFees?: Record<string, number>
  assigned?: string
  changes?: Partial<Subscription>
  currentPlanPrice?: number
}

it.each<[string, Case, number]>([
  [
    'assigned a plan after a free one',
    {changes: {nextPeriodPriceId: nextPlan}, currentPlanPrice: 0},
    3950,
  ],
  [
    'assigned a plan during the trial',
    {
      oldFees: {[currentPlan]: 1500, [nextPlan]: 1500},
      assigned: nextPlan,
      changes: {nextPeriodPriceId: nextPlan, status: 'trialing'},
    },
    3950,
  ],
  [
    'who chose another plan during the trial',
    {oldFees: {[nextPlan]: 500}, changes: {nextPeriodPriceId: nextPlan, status: 'trialing'}},
    4450,
  ],
  [
    'whose fee was raised during the trial',
    {oldFees: {[nextPlan]: 500}, changes: {priceId: nextPlan, status: 'trialing'}},
    4450,
  ],
  [
    'whose fee the current version has stored',
    {
      oldFees: {[nextPlan]: 500},
      assigned: nextPlan,
      changes: {
        initiationFees: {[nextPlan]: 1500},
        nextPeriodPriceId: nextPlan,
        status: 'trialing',
      },
    },
    5450,
  ],
  ['on a trial without a stored fee', {changes: {priceId: nextPlan, status: 'trialing'}}, 5450],
  ['who has already paid the fee', {changes: {priceId: nextPlan}}, 3950],
])('charges the agreed amount after an update to a member %s', (_, stored, cents) => {
  const world = new World({print: () => undefined, projectId: 'test'})
  copySamples(world)
  const {database} = world
  const plans = `${root}/groupSettings/${group}/membershipPlans`
  const byGroup = `${root}/byGroup/${group}/${payer}`
  database.write({
    [`${plans}/${nextPlan}/firstIntervalAdjustment`]: {amountInCents: 1500},
    [`${plans}/${nextPlan}/price/amountInCents`]: 3950,
    ...(stored.currentPlanPrice !== undefined && {
      [`${plans}/${currentPlan}/price/amountInCents`]: stored.currentPlanPrice,
    }),
  })
  const subscription = {...database.read<Subscription>(byGroup)!, ...stored.changes}
  const byUser = `${root}/byUser/${payer}/${subscription.id}`
  database.write({
    [byGroup]: subscription,
    [byUser]: subscription,
    [`memberships/agreedFees/${subscription.id}`]: stored.oldFees,
    [`${root}/membershipPlanAssignments/${group}/${payer}`]: stored.assigned,
  })
  // Registers the triggers only now, so that they don't change the data above, as after a restart.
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
