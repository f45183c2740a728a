import {type QueryFunction, QueryClientProvider, useQuery} from '@tanstack/react-query'
import {renderHook, waitFor} from '@testing-library/react-native'
import {PrivateInfoQueryKey} from '@/model/account/privateInfo/usePrivateInfoQuery'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {UserProfileDetailsQueryKey} from '@/model/members/profile/userProfileDetails'
import {useRefreshPrivateAnswers} from './useRefreshPrivateAnswers'

const client = createQueryClient()
afterEach(() => clearQueryCache(client))

const answers = {gender: 'x'}

it.each<[string, () => Promise<object | null>]>([
  ['had no answers before', async () => null],
  ['could not be read before', async () => Promise.reject(new Error('PERMISSION_DENIED'))],
])('loads the answers of a user who %s, once they ask to join', async (_, firstAnswer) => {
  const queryFn = jest
    .fn<Promise<object | null>, Parameters<QueryFunction>>()
    .mockImplementationOnce(firstAnswer)
    .mockResolvedValue(answers)
  const {rerender, result} = await renderHook(
    ({isInGroup}: {isInGroup: boolean}) => {
      useRefreshPrivateAnswers('cook', 'ute', isInGroup)
      const queryKey = PrivateInfoQueryKey('cook', 'ute')
      const {data, isPending} = useQuery({queryFn, queryKey, retry: false, staleTime: Infinity})
      return {data, isPending}
    },
    {
      initialProps: {isInGroup: false},
      wrapper: ({children}) => (
        <QueryClientProvider client={client}>{children}</QueryClientProvider>
      ),
    },
  )
  await waitFor(() => expect(result.current.isPending).toBe(false))
  const detailsKey = UserProfileDetailsQueryKey('cook', 'ute')
  client.setQueryData(detailsKey, {canSendMessage: false})
  await rerender({isInGroup: true})
  expect(client.getQueryState(detailsKey)?.isInvalidated).toBe(true)
  await waitFor(() => expect(result.current.data).toEqual(answers))

  await rerender({isInGroup: true})
  expect(queryFn).toHaveBeenCalledTimes(2)
  client.setQueryData(detailsKey, {canSendMessage: true})
  await rerender({isInGroup: false})
  expect(client.getQueryState(detailsKey)?.isInvalidated).toBe(true)
  await waitFor(() => expect(queryFn).toHaveBeenCalledTimes(3))
  await waitFor(() => expect(result.current.isPending).toBe(false))
})
