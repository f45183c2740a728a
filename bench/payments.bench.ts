/*
 * Covers two costs of payments: the text written to storage when one member of a group pays, and
 * the time to format amounts of money. The first counts characters for groups of 50 and 5,000
 * members, the second compares CurrencyUtils with creating a formatter for each amount.
 */
import {combineReducers} from '@reduxjs/toolkit'
import {CurrencyUtils} from '../packages/components/src/model/payments/money/CurrencyUtils.ts'
import {StripeMembershipStatusLoaded_ForGroup} from '../packages/components/src/model/payments/stripeActions.ts'
import {StripeReducer} from '../packages/components/src/model/payments/stripeSlice.ts'
import {openStore} from './openStore.ts'
import {compareInTurns, type Ratio} from './ratio.ts'

/** Number of characters written to device storage when one member has paid. */
const measureStatus = async (memberCount: number) => {
  let characters = 0
  const {dispatch, flush} = await openStore(combineReducers({stripe: StripeReducer}), {
    onWrite: text => {
      characters += text.length
    },
  })
  // The database listener delivers the whole list on each change.
  const load = async (paidUntil: number) => {
    // Every call creates new objects for all members, but only the value of user-0 depends on
    // paidUntil. The rest are equal in content to those of the previous call.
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
  // The first load fills the store and isn't counted. The second changes one timestamp from 1 to
  // 2, so the count shows what that single change causes to be written.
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
      detail: `${many} characters compared to ${few}`,
      ratio: many / few,
      label: 'Text stored when one member pays, with 5,000 members compared to 50',
    },
  ]
}

export const measure = async (): Promise<Ratio[]> => {
  const format = () => {
    for (let amount = 0; amount < 1000; amount++) CurrencyUtils.Format(amount, 'en', 'usd')
  }
  // Serves as the yardstick: the limit of 0.25 asks CurrencyUtils to need at most a quarter of
  // this time.
  const formatWithoutCache = () => {
    for (let amount = 0; amount < 1000; amount++) {
      new Intl.NumberFormat('en', {currency: 'usd', style: 'currency'}).format(amount)
    }
  }
  return [
    {
      ...(await compareInTurns(format, formatWithoutCache, {turns: 20})),
      atMost: 0.25,
      label: 'Formatting 1,000 amounts, compared to a new formatter for each',
    },
  ]
}
