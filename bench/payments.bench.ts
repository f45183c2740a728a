import {combineReducers} from '@reduxjs/toolkit'
import {CurrencyUtils} from '../packages/components/src/model/payments/money/CurrencyUtils.ts'
import {StripeMembershipStatusLoaded_ForGroup} from '../packages/components/src/model/payments/stripeActions.ts'
import {StripeReducer} from '../packages/components/src/model/payments/stripeSlice.ts'
import {openStore} from './openStore.ts'
import {compareInTurns, type Ratio} from './ratio.ts'

/** How much the device writes when one of so many members has paid. */
const measureStatus = async (memberCount: number) => {
  let characters = 0
  const {dispatch, flush} = await openStore(combineReducers({stripe: StripeReducer}), {
    onWrite: text => {
      characters += text.length
    },
  })
  // The database brings the whole list with each change.
  const load = async (paidUntil: number) => {
    const users = Object.fromEntries(
      Array.from({length: memberCount}, (_, id) => [
        `user-${id}`,
        {
          currentPeriodEndTimestamp: id === 0 ? paidUntil : 1_790_000_000_000 + id,
          priceId: 'plan',
          status: 'active' as const,
        },
      ]),
    )
    dispatch(StripeMembershipStatusLoaded_ForGroup({communityId: 'run', users}))
    await flush()
  }
  await load(1)
  characters = 0
  await load(2)
  return characters
}

export const count = async (): Promise<Ratio[]> => {
  const [few, many] = [await measureStatus(50), await measureStatus(5000)]
  return [
    {
      atMost: 1.5,
      detail: `${many} characters against ${few}`,
      ratio: many / few,
      what: 'one member has paid, written to the device: 5,000 members against 50',
    },
  ]
}

export const measure = async (): Promise<Ratio[]> => {
  const format = () => {
    for (let amount = 0; amount < 1000; amount++) CurrencyUtils.Format(amount, 'en', 'usd')
  }
  const formatAnew = () => {
    for (let amount = 0; amount < 1000; amount++) {
      new Intl.NumberFormat('en', {currency: 'usd', style: 'currency'}).format(amount)
    }
  }
  return [
    {
      ...(await compareInTurns(format, formatAnew, {turns: 20})),
      atMost: 0.25,
      what: '1,000 amounts, against a new formatter for each',
    },
  ]
}
