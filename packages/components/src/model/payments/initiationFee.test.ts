import {withRemainingFee} from './initiationFee'

const price = {amountInCents: 3000, interval: 'month' as const}
const fee = {amountInCents: 4500}

it.each([
  ['whose first payment is still due', price, 'trialing', 4500],
  ['that renews, as its fee was paid or never charged', price, 'active', 0],
  ['that was paid once', {amountInCents: 0}, 'active', 4500],
])('finds the initiation fee of a plan %s', (_, planPrice, status, shown) => {
  const plan = {firstIntervalAdjustment: fee, id: 'plan', price: planPrice}
  const heldPlan = {plan, subscription: {priceId: 'plan', status}}
  expect(withRemainingFee(plan, heldPlan).firstIntervalAdjustment?.amountInCents).toBe(shown)
})
