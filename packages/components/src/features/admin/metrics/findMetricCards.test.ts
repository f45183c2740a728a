import {findMetricCards, GroupAdminMetricCard} from './findMetricCards'

const {PAID_MEMBERS, PAYMENTS} = GroupAdminMetricCard
const paidOut = {externalAccount: {id: 'main'}}
const plans = {hasPlans: true}
const payments = {hasPayments: true}

it.each([
  ['only a Stripe account', {}, []],
  ['a bank account', paidOut, [PAID_MEMBERS, PAYMENTS]],
  ['unpaid plans', plans, [PAID_MEMBERS, PAYMENTS]],
  ['only payments', payments, [PAYMENTS]],
  ['everything except a Stripe account', {...plans, ...payments, account: null}, []],
])('selects the metrics for a group with %s', (_, group, expected) => {
  const nothing = {account: {}, externalAccount: null, hasPayments: false, hasPlans: false}
  expect(findMetricCards({...nothing, ...group})).toEqual(expected)
})
