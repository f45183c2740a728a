import {render, screen} from '@testing-library/react-native'
import {PixelRatio} from 'react-native'
import {ZorviTypography} from './ZorviTypography'

it.each([
  ['a text keeps to its lines', 1, {}, 1],
  ['large letters get more of them', 2, {}, 2],
  ['letters that stay as they are need no more', 2, {allowFontScaling: false}, 1],
])('%s', async (_, fontScale, props, lines) => {
  jest.spyOn(PixelRatio, 'getFontScale').mockReturnValue(fontScale)
  await render(
    <ZorviTypography {...props} numberOfLines={1}>
      Notification settings
    </ZorviTypography>,
  )
  expect(screen.getByText('Notification settings').props.numberOfLines).toBe(lines)
})
