import {QueryClientProvider} from '@tanstack/react-query'
import {renderHook} from '@testing-library/react-native'
import {PrivateInfoQueryKey} from '../../../../model/account/privateInfo/usePrivateInfoQuery'
import {clearQueryCache, createQueryClient} from '../../../../model/data/calls/queryClient'
import {useCurrentAnswers} from './useCurrentAnswers'

const client = createQueryClient()
const queryKey = PrivateInfoQueryKey('cook', 'ute')
afterEach(() => clearQueryCache(client))

it.each([
  ['asks again when somebody without answers asks to join', null, {data: null, isStale: true}],
  ['keeps the answers it has', {gender: 'x'}, {data: {gender: 'x'}, isStale: false}],
])('%s', async (_, answers, expected) => {
  client.setQueryData(queryKey, answers)
  const {rerender} = await renderHook(
    ({isThere}: {isThere: boolean}) => useCurrentAnswers('cook', 'ute', isThere),
    {
      initialProps: {isThere: false},
      wrapper: ({children}) => (
        <QueryClientProvider client={client}>{children}</QueryClientProvider>
      ),
    },
  )
  const read = () => {
    const {data, isInvalidated: isStale} = client.getQueryState(queryKey) ?? {}
    return {data, isStale}
  }
  expect(read()).toEqual({data: answers, isStale: false})
  await rerender({isThere: true})
  expect(read()).toEqual(expected)
  await rerender({isThere: false})
  expect(read().data).toBeUndefined()
})
