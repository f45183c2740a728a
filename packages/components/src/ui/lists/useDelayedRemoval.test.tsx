import {act, renderHook} from '@testing-library/react-native'
import {useDelayedRemoval} from './useDelayedRemoval'

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

it('a removed row keeps its place for a second, and a new row appears immediately', async () => {
  const {rerender, result} = await renderHook(
    (names: string[]) => useDelayedRemoval(names, name => name),
    {initialProps: ['Ann', 'Bea', 'Cleo']},
  )
  const shown = () =>
    result.current.map(({isRemoved, row}) => (isRemoved ? `(${row})` : row)).join(' ')
  await rerender(['Bea', 'Cleo', 'Dora'])
  expect(shown()).toBe('(Ann) Bea Cleo Dora')
  await act(async () => jest.advanceTimersByTime(900))
  await rerender(['Bea', 'Dora'])
  expect(shown()).toBe('(Ann) Bea (Cleo) Dora')
  await act(async () => jest.advanceTimersByTime(1200))
  expect(shown()).toBe('Bea Dora')
})
