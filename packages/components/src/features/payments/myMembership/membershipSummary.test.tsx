import {PaidMembershipStatus} from '@/model/payments/membershipRecords'
import {describeStatus, findPossibleActions} from './membershipSummary'

const price = {amountInCents: 900, interval: 'month' as const}

it('lets members leave a deleted plan, but not return to it', () => {
  const plan = {active: false, id: 'old', price}
  const nextPlan = {active: true, id: 'new', price}
  const moved = findPossibleActions({nextPlan, plan, subscription: {status: 'active'}})
  expect(moved).toMatchObject({canCancel: true, canCancelChanges: false, canChangePlan: true})
  const subscription = {cancelAtPeriodEnd: true, status: 'active'}
  expect(findPossibleActions({nextPlan: null, plan, subscription}).canRestore).toBe(false)
})

it.each([
  [PaidMembershipStatus.NONE, undefined, 'not available'],
  [PaidMembershipStatus.NONE, 'required', 'asks its members for a paid membership'],
  [PaidMembershipStatus.PAST_DUE_UNPAID, 'required', 'Your membership has ended'],
  [PaidMembershipStatus.TRIAL_EXPIRED, 'required', 'Your free trial has ended'],
])('explains the status "%s" where membership is %s', (status, membershipType, text) => {
  const description = describeStatus(status, {
    communityProfile: {membershipType},
    isCanceled: false,
  })
  expect(description.message).toContain(text)
})
