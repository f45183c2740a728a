import {withOwnFee} from './initiationFee'

const price = {amountInCents: 3000, interval: 'month' as const}
const fee = {amountInCents: 4500}

it.each([
  ['its first payment is still to come', price, 'trialing', 4500],
  ['it renews: its fee was paid, or never charged', price, 'active', 0],
  ['it was paid once and for all', {amountInCents: 0}, 'active', 4500],
])('tells the fee of a plan where %s', (_, planPrice, status, shown) => {
  const plan = {firstIntervalAdjustment: fee, id: 'plan', price: planPrice}
  const held = {plan, subscription: {priceId: 'plan', status}}
  expect(withOwnFee(plan, held).firstIntervalAdjustment?.amountInCents).toBe(shown)
})
