import {NavigationContainer} from '@react-navigation/native'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, render, screen} from '@testing-library/react-native'
import type * as Paper from 'react-native-paper'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {GalleryScreens} from './GalleryScreens'
import {loadStories} from './stories'

jest.mock(
  'react-native-safe-area-context',
  () => jest.requireActual<{default: object}>('react-native-safe-area-context/jest/mock').default,
)
// Jest loads two copies of react-native-paper, whose portals aren't connected.
jest.mock('@/ui/overlays/layers/OverlayHost', () => ({
  OverlayHost: jest.requireActual<typeof Paper>('react-native-paper').Portal.Host,
}))
// Requests never get a response: stories only show their own data.
jest.mock('@/model/data/calls/FirebaseFunctions', () => ({
  ...jest.requireActual<object>('@/model/data/calls/FirebaseFunctions'),
  FirebaseFunctions: () => ({httpsCallable: () => () => new Promise(() => undefined)}),
}))
jest.mock('@/model/data/database/FirebaseDatabase', () => ({
  FirebaseDatabase: () => ({ref: () => ({off: jest.fn(), on: jest.fn()})}),
}))

const client = createQueryClient()
beforeEach(() => {
  jest.useFakeTimers()
  jest.spyOn(console, 'error')
})
afterEach(() => {
  clearQueryCache(client)
  jest.useRealTimers()
  jest.restoreAllMocks()
})

const pieces = [...loadStories()].flatMap(([group, drawn]) =>
  Object.keys(drawn).map(story => ({group, story})),
)

it.each(pieces)('$group: $story', async ({group, story}) => {
  const params = {group, story}
  await render(
    <QueryClientProvider client={client}>
      <NavigationContainer initialState={{routes: [{name: 'GalleryPiece', params}]}}>
        <GalleryScreens />
      </NavigationContainer>
    </QueryClientProvider>,
  )
  await act(() => jest.advanceTimersByTimeAsync(1000))
  expect(screen.getByRole('heading', {name: story})).toBeOnTheScreen()
  expect(console.error).not.toHaveBeenCalled()
})
