import {render, screen} from '@testing-library/react-native'
import {Text} from 'react-native'
import {FlatList} from './FlatList'

const list = (names: unknown[]) => (
  <FlatList
    data={names.map(name => ({name}))}
    renderItem={({item}) => <Text>{String((item.name as string).toUpperCase())}</Text>}
  />
)

it('a row that can’t be drawn leaves the others, and comes back once its record is mended', async () => {
  // React tells the console of each error that was caught.
  const log = jest.spyOn(console, 'error').mockImplementation(() => undefined)
  const {rerender} = await render(list(['aiko', {first: 'ben'}, 'cleo']))
  expect([screen.queryByText('AIKO'), screen.queryByText('CLEO')]).not.toContain(null)
  await rerender(list(['aiko', 'ben', 'cleo']))
  expect(screen.queryByText('BEN')).not.toBeNull()
  log.mockRestore()
})
