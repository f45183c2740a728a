import {render, screen} from '@testing-library/react-native'
import {PixelRatio} from 'react-native'
import {ZorviTypography} from './ZorviTypography'

it.each([
  ['keeps the number of lines', 1, {}, 1],
  ['doubles the number of lines for a large font size', 2, {}, 2],
  ["keeps the number of lines if the font doesn't scale", 2, {allowFontScaling: false}, 1],
])('%s', async (_, fontScale, props, lines) => {
  jest.spyOn(PixelRatio, 'getFontScale').mockReturnValue(fontScale)
  await render(
    <ZorviTypography {...props} numberOfLines={1}>
      Notification settings
    </ZorviTypography>,
  )
  expect(screen.getByText('Notification settings').props.numberOfLines).toBe(lines)
})
