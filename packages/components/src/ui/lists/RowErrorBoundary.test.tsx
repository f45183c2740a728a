import {render, screen} from '@testing-library/react-native'
import {Text} from 'react-native'
import {FlatList} from './FlatList'

const list = (names: unknown[]) => (
  <FlatList
    data={names.map(name => ({name}))}
    renderItem={({item}) => <Text>{String((item.name as string).toUpperCase())}</Text>}
  />
)

it("a row that fails to render doesn't affect the others, and recovers when its record is corrected", async () => {
  // React logs every caught error.
  const log = jest.spyOn(console, 'error').mockImplementation(() => undefined)
  const {rerender} = await render(list(['aiko', {first: 'ben'}, 'cleo']))
  expect([screen.queryByText('AIKO'), screen.queryByText('CLEO')]).not.toContain(null)
  await rerender(list(['aiko', 'ben', 'cleo']))
  expect(screen.queryByText('BEN')).not.toBeNull()
  log.mockRestore()
})
