import {useState} from 'react'
import {type LayoutChangeEvent, useWindowDimensions} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'

/**
 * The width of a part of the page's column, for what it holds to be sized by. It starts with the one
 * that the column will most likely leave it: what stands below must not move once it is measured.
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
