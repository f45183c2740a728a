import {renderHook} from '@testing-library/react-native'
import {useStableOrder} from './useStableOrder'

it('keeps the order of an open list when items change', async () => {
  const {rerender, result} = await renderHook(
    ({ids, isOpen}: {ids: string[]; isOpen: boolean}) => useStableOrder(ids, isOpen),
    {initialProps: {ids: ['choir', 'runners'], isOpen: false}},
  )
  const expectOrder = async (ids: string[], isOpen: boolean, order: string[]) => {
    await rerender({ids, isOpen})
    expect(result.current).toEqual(order)
  }
  await expectOrder(['choir', 'runners'], true, ['choir', 'runners'])
  await expectOrder(['runners', 'choir'], true, ['choir', 'runners'])
  await expectOrder(['garden', 'runners', 'choir'], true, ['choir', 'runners', 'garden'])
  await expectOrder(['garden', 'runners'], true, ['runners', 'garden'])
  await expectOrder(['garden', 'runners'], false, ['garden', 'runners'])
})
