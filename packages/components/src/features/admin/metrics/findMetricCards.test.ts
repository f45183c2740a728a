import {findMetricCards, GroupAdminMetricCard} from './findMetricCards'

const {PAID_MEMBERS, PAYMENTS} = GroupAdminMetricCard
const paidOut = {externalAccount: {id: 'main'}}
const plans = {hasPlans: true}
const payments = {hasPayments: true}

it.each([
  ['an account and nothing else', {}, []],
  ['a bank account', paidOut, [PAID_MEMBERS, PAYMENTS]],
  ['plans that nobody has paid for', plans, [PAID_MEMBERS, PAYMENTS]],
  ['payments alone', payments, [PAYMENTS]],
  ['all but the account', {...plans, ...payments, account: null}, []],
])('shows a group with %s its figures', (_, group, expected) => {
  const nothing = {account: {}, externalAccount: null, hasPayments: false, hasPlans: false}
  expect(findMetricCards({...nothing, ...group})).toEqual(expected)
})
