import {act, render, screen} from '@testing-library/react-native'
import {Text, View} from 'react-native'
import {ProfiledList} from './ProfiledList'

// Views have no size in tests.
jest.mock('@shopify/flash-list/dist/recyclerview/utils/measureLayout', () => ({
  ...jest.requireActual('@shopify/flash-list/dist/recyclerview/utils/measureLayout'),
  measureFirstChildLayout: () => ({height: 900, width: 400, x: 0, y: 0}),
  measureItemLayout: () => ({height: 100, width: 400, x: 0, y: 0}),
  measureParentSize: () => ({height: 900, width: 400, x: 0, y: 0}),
}))
jest.mock('@/model/analytics/useListPerformance', () => ({useListPerformance: () => ({})}))

it('keeps working when a removed row reports its size late', async () => {
  const createElement = (names: string[]) => (
    <ProfiledList
      CellRendererComponent={View}
      data={names}
      name="Test"
      renderItem={({item}) => <Text>{item}</Text>}
    />
  )
  const {rerender} = await render(createElement(['Aiko', 'Ben', 'Cleo']))
  const row = screen.getByText('Cleo').parent
  const {onLayout} = row?.props ?? {}
  expect(onLayout).toBeInstanceOf(Function)
  await rerender(createElement(['Aiko']))
  expect(screen.queryByText('Cleo')).toBeNull()
  await act(() => onLayout({nativeEvent: {layout: {height: 120, width: 400, x: 0, y: 200}}}))
  await rerender(createElement(['Aiko', 'Dara']))
  expect(screen.getByText('Dara')).toBeOnTheScreen()
})
