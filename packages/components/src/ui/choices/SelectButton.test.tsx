import {render, screen} from '@testing-library/react-native'
import type {ReactElement} from 'react'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {DropDownMenu} from './DropDownMenu'
import {NewZorviSelect} from './NewZorviSelect'
import {NewZorviSelector} from './NewZorviSelector'

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}
const ignore = () => undefined

it.each<[control: string, draw: () => ReactElement]>([
  [
    'menu',
    () => (
      <DropDownMenu items={[{key: 'all', label: 'Everybody'}]} title="Who sees it" value="all" />
    ),
  ],
  [
    'select',
    () => (
      <NewZorviSelect
        onChange={ignore}
        options={[{label: 'Everybody', value: 'all'}]}
        title="Who sees it"
        value="all"
      />
    ),
  ],
  [
    'selector',
    () => (
      <NewZorviSelector
        items={{all: {title: 'Everybody'}}}
        onChange={ignore}
        title="Who sees it"
        value="all"
      />
    ),
  ],
])('a closed %s has its title and current value as accessible name', async (_, draw) => {
  await render(<SafeAreaProvider initialMetrics={metrics}>{draw()}</SafeAreaProvider>)
  const opener = screen.getByRole('button', {name: 'Who sees it, Everybody'})
  expect(opener).toBeCollapsed()
})
