import {combineReducers} from '@reduxjs/toolkit'
import {CurrencyUtils} from '../packages/components/src/model/payments/money/CurrencyUtils.ts'
import {StripeMembershipStatusLoaded_ForGroup} from '../packages/components/src/model/payments/stripeActions.ts'
import {StripeReducer} from '../packages/components/src/model/payments/stripeSlice.ts'
import {createMemoryStoreStorage} from '../packages/components/src/model/store/storage/memoryStoreStorage.ts'
import {startStore} from '../packages/components/src/model/store/store.ts'
import {median, type Ratio, timeOf} from './ratio.ts'

/** How much the device writes when one of so many members has paid. */
const measureStatus = async (memberCount: number) => {
  let characters = 0
  const {persistor, store} = startStore({
    logError: message => console.log(message),
    persistBlacklist: [],
    reducer: combineReducers({stripe: StripeReducer}),
    storage: {
      ...createMemoryStoreStorage(),
      write: async changes => {
        for (const [key, text] of changes) characters += key.length + (text?.length ?? 0)
      },
    },
  })
  await new Promise<void>(resolve => persistor.subscribe(resolve))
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
    store.dispatch(StripeMembershipStatusLoaded_ForGroup({communityId: 'run', users}))
    await persistor.flush()
  }
  await load(1)
  characters = 0
  await load(2)
  return characters
}

const measureAmounts = async (): Promise<Ratio> => {
  const format = () => {
    for (let amount = 0; amount < 1000; amount++) CurrencyUtils.Format(amount, 'en', 'usd')
  }
  const formatAnew = () => {
    for (let count = 0; count < 1000; count++) {
      new Intl.NumberFormat('en', {currency: 'usd', style: 'currency'}).format(count)
    }
  }
  const [kept, anew]: [number[], number[]] = [[], []]
  for (let count = 0; count < 20; count++) {
    kept.push(await timeOf(format))
    anew.push(await timeOf(formatAnew))
  }
  return {
    atMost: 0.25,
    detail: `${median(kept).toFixed(2)} ms against ${median(anew).toFixed(2)} ms`,
    ratio: median(kept) / median(anew),
    what: '1,000 amounts, against a new formatter for each',
  }
}

export const measure = async (): Promise<Ratio[]> => {
  const [few, many] = [await measureStatus(50), await measureStatus(5000)]
  return [
    {
      atMost: 1.5,
      detail: `${many} characters against ${few}`,
      ratio: many / few,
      what: 'one member has paid, written to the device: 5,000 members against 50',
    },
    await measureAmounts(),
  ]
}
