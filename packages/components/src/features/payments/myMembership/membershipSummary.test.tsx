import {findPossibleActions} from './membershipSummary'

const price = {amountInCents: 900, interval: 'month' as const}

it('lets nobody go back to a plan that the group has deleted, but out of it', () => {
  const plan = {active: false, id: 'old', price}
  const nextPlan = {active: true, id: 'new', price}
  const moved = findPossibleActions({nextPlan, plan, subscription: {status: 'active'}})
  expect(moved).toMatchObject({canCancel: true, canCancelChanges: false, canChangePlan: true})
  const subscription = {cancelAtPeriodEnd: true, status: 'active'}
  expect(findPossibleActions({nextPlan: null, plan, subscription}).canRestore).toBe(false)
})
