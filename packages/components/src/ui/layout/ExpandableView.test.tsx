import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {Text} from 'react-native'
import {ExpandableView} from './ExpandableView'

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

const pass = (milliseconds: number) => act(async () => jest.advanceTimersByTime(milliseconds))

const view = (visible: boolean) => (
  <ExpandableView visible={visible}>
    <Text>Guests</Text>
  </ExpandableView>
)

it('is open without an animation if initially visible', async () => {
  await render(view(true))
  const content = screen.getByText('Guests').parent!
  expect(content.parent).not.toHaveStyle({position: 'absolute'})
  await fireEvent(content, 'layout', {nativeEvent: {layout: {height: 120}}})
  expect(content.parent!.props.style.height).toBeUndefined()
})

it('opens to the height of its content, and hides it from screen readers when closed', async () => {
  await render(view(false))
  const content = screen.getByText('Guests', {includeHiddenElements: true}).parent!
  await fireEvent(content, 'layout', {nativeEvent: {layout: {height: 120.4}}})
  await pass(300)
  expect(screen.queryByText('Guests')).toBeNull()

  await screen.rerender(view(true))
  await pass(100)
  const height = content.parent!.props.style.height
  expect(height).toBeGreaterThan(0)
  expect(height).toBeLessThan(120)
  await pass(300)
  expect(content.parent!.props.style.height).toBeUndefined()
  expect(screen.getByText('Guests')).toBeOnTheScreen()
})
