import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, renderHook, screen, waitFor} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {LoggingContext} from '@/model/analytics/LoggingContext'
import {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {type GroupFeedItem, useGroupFeedQuery} from '@/model/groups/useGroupFeedQuery'
import {partialNavigation, ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import {MarkdownItem} from './MarkdownItem'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable')

it('loads pages until one has no nextPageParam, and accepts 0 as a cursor', async () => {
  const call = jest.mocked(FirebaseFunctionsCallable)
  const client = createQueryClient()
  for (const nextPageParam of [0, 20, null]) {
    call.mockResolvedValueOnce({data: {items: [], nextPageParam}})
  }
  const {result} = await renderHook(() => useGroupFeedQuery('run'), {
    wrapper: ({children}: {children: ReactNode}) => (
      <QueryClientProvider client={client}>{children}</QueryClientProvider>
    ),
  })
  for (let count = 1; count <= 3; count++) {
    await waitFor(() => expect(result.current.data?.pages).toHaveLength(count))
    expect(result.current.hasNextPage).toBe(count < 3)
    if (count < 3) await act(() => result.current.fetchNextPage())
  }
  const request = {communityId: 'run', type: 'groupFeed'}
  expect(call.mock.calls.map(([{payload}]) => payload)).toEqual([
    request,
    {...request, pageParam: 0},
    {...request, pageParam: 20},
  ])
  clearQueryCache(client)
})

describe('pressing', () => {
  const press = async (fields: Partial<GroupFeedItem>, text: RegExp | string = 'here') => {
    const logger = new LoggingService()
    const logEvent = jest.spyOn(logger, 'logEvent')
    const opened = jest.fn()
    const navigation = partialNavigation({
      goToDeepLink: opened,
      goToExternalUri: opened,
      goToUserProfile: opened,
    })
    const item = {
      id: 'i1',
      markdown: 'look [here](/signout)',
      type: 'news',
      updatedAt: 1,
      ...fields,
    }
    await render(
      <Provider store={configureStore({reducer: () => ({})})}>
        <LoggingContext value={logger}>
          <ZorviNavigationProvider value={navigation}>
            <CommunityContext value={{communityId: 'run', communityProfile: null}}>
              <MarkdownItem item={item} />
            </CommunityContext>
          </ZorviNavigationProvider>
        </LoggingContext>
      </Provider>,
    )
    await fireEvent.press(screen.getByText(text))
    return {logged: logEvent.mock.calls, opened: opened.mock.calls.map(([target]) => target)}
  }
  const logged = [[AnalyticsEvent.GroupFeed_ItemPressed, {id: 'i1', type: 'news'}]]

  it.each([
    ['the link of the item, not the one in its text', {link: '/events/run/e1'}, ['/events/run/e1']],
    ['an external URL', {link: 'https://example.com'}, ['https://example.com']],
    ['nothing if the link signs the user out', {link: '/signout'}, []],
    [
      'the profiles of several users, starting with the first',
      {link: '/g/run', profileViewer: {label: 'New', userIds: ['u1', 'u2']}},
      [
        {
          contextCommunityId: 'run',
          moreMembersBucketName: 'groupFeed-news',
          moreMembersList: ['u1', 'u2'],
          moreMembersTitle: 'New',
          userId: 'u1',
        },
      ],
    ],
  ])('an item opens %s', async (_, action, opened) => {
    expect(await press({action})).toEqual({logged, opened})
  })

  it('the text of an item without an action does nothing', async () => {
    expect(await press({}, /^look/)).toEqual({logged: [], opened: []})
  })

  it('a link in an item without an action is only logged', async () => {
    expect(await press({})).toEqual({logged, opened: []})
  })
})
