import {useState} from 'react'
import {type LayoutChangeEvent, useWindowDimensions} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'

/**
 * The measured width of a view in the page's column. Before it is measured, an estimate is returned, so that
 * the content below doesn't move.
 */
export const useColumnWidth = (sidePadding = 0) => {
  const window = useWindowDimensions().width
  const [measured, setMeasured] = useState<number>()
  const expected = Math.min(window, StyleConstants.BREAKPOINT_XS) - 2 * sidePadding
  return {
    onLayout: ({nativeEvent}: LayoutChangeEvent) => setMeasured(nativeEvent.layout.width),
    width: measured ?? expected,
  }
}
