import {render} from '@testing-library/react-native'
import {Dimensions} from 'react-native'
import {
  type ContentDimensions,
  ContentDimensionsProvider,
  useContentDimensions,
} from './ContentDimensions'

const flags = ({matchMd, matchSm, matchXs}: ContentDimensions) => [matchXs, matchSm, matchMd]

it.each([
  [599, [true, true, true]],
  [600, [false, true, true]],
  [960, [false, false, true]],
  [1280, [false, false, false]],
])(
  'the flags for a window %d points wide are set from the second render on',
  async (width, expected) => {
    const window = {fontScale: 1, height: 800, scale: 1, width}
    Dimensions.set({screen: window, window})
    const renders: ContentDimensions[] = []
    function Reader() {
      renders.push(useContentDimensions())
      return null
    }
    await render(
      <ContentDimensionsProvider>
        <Reader />
      </ContentDimensionsProvider>,
    )
    expect(renders.map(flags)).toEqual([[false, false, false], expected])
    expect(renders.map(drawing => drawing.width)).toEqual([0, width])
  },
)
