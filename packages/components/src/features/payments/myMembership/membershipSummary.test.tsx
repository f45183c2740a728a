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

const {CANCELED_UNPAID, NONE, PAST_DUE_UNPAID, TRIAL_EXPIRED} = PaidMembershipStatus

it.each([NONE, CANCELED_UNPAID, PAST_DUE_UNPAID, TRIAL_EXPIRED])(
  'describes the status "%s" as unknown',
  status => {
    expect(describeStatus(status, false)).toMatchObject({
      label: 'Unknown',
      message: 'Your membership information is not available at this time.',
    })
  },
)
