import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Text} from 'react-native'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {TestId} from '@/ui/testIds/TestId'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {LocationSelector} from './LocationSelector'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable')
jest.mock('@/ui/overlays/menus/ZorviContextualMenu', () => ({
  ZorviContextualMenu: ({children, visible}: {children: ReactNode; visible: boolean}) =>
    visible ? children : null,
}))

const callable = jest.mocked(FirebaseFunctionsCallable)
const lookups: Record<string, (data: object) => void> = {}

beforeEach(() => {
  jest.useFakeTimers()
  callable.mockReset()
  callable.mockImplementation(async ({name, payload}) => {
    if ('warmUp' in payload) return {data: null}
    if (name === 'location-fetchPlaceAutocompletions') {
      const places = ['Park', 'Pier'].map(label => ({label, placeId: label.toLowerCase()}))
      return {data: {places}}
    }
    return new Promise(resolve => {
      lookups[String(payload.placeId)] = data => resolve({data})
    })
  })
})
afterEach(() => jest.useRealTimers())

const showSnackbar = jest.fn()

const searches = () =>
  callable.mock.calls.flatMap(([{payload}]) => ('input' in payload ? [payload] : []))

const openPicker = async () => {
  const setLocation = jest.fn()
  const queryClient = new QueryClient()
  await render(
    <QueryClientProvider client={queryClient}>
      <SnackbarDispatchContext value={showSnackbar}>
        <LocationSelector renderButton={<Text>Where?</Text>} setLocation={setLocation} />
      </SnackbarDispatchContext>
    </QueryClientProvider>,
  )
  await fireEvent.press(screen.getByText('Where?'))
  return setLocation
}

const type = async (text: string) => {
  await fireEvent.changeText(screen.getByTestId(TestId.LocationSelector_Input), text)
  await act(async () => jest.advanceTimersByTimeAsync(1000))
  await act(async () => jest.advanceTimersByTimeAsync(10))
}

it('searches when the user stops typing, from three characters', async () => {
  await openPicker()
  await type('pa')
  expect(searches()).toEqual([])
  await type('par')
  expect(searches()).toEqual([{input: 'par'}])
  expect(screen.getByTestId(`${TestId.LocationSelector_Suggestion}-1`)).toHaveTextContent('Park')
})

it('returns the place chosen last, even if an earlier one takes longer to load', async () => {
  const setLocation = await openPicker()
  await type('par')
  await fireEvent.press(screen.getByText('Park'))
  await fireEvent.press(screen.getByText('Pier'))
  await act(async () => lookups.pier({label: 'Pier 39, City', lat: 1, long: 2, zone: 'x'}))
  await act(async () => lookups.park({label: 'Park', lat: 3, long: 4}))
  expect(setLocation.mock.calls).toEqual([[{label: 'Pier', lat: 1, long: 2, zone: 'x'}]])
  expect(screen.queryByText('Pier')).toBeNull()
})

it('shows an error when loading the chosen place fails, until another one is chosen', async () => {
  const setLocation = await openPicker()
  await type('par')
  callable.mockRejectedValueOnce(new Error('unavailable'))
  await fireEvent.press(screen.getByText('Park'))
  expect(showSnackbar).toHaveBeenLastCalledWith(expect.objectContaining({type: 'show'}))
  expect(setLocation).not.toHaveBeenCalled()
  await fireEvent.press(screen.getByText('Pier'))
  expect(showSnackbar).toHaveBeenLastCalledWith({type: 'clearFailure'})
})
