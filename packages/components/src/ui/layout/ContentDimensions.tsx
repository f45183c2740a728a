import {createContext, type ReactNode, useContext, useLayoutEffect, useState} from 'react'
import {useWindowDimensions} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'

/** The window's size; each flag says that it is narrower than that breakpoint. */
export type ContentDimensions = {
  height: number
  matchMd: boolean
  matchSm: boolean
  matchXs: boolean
  width: number
}

const unknownDimensions: ContentDimensions = {
  height: 0,
  matchMd: false,
  matchSm: false,
  matchXs: false,
  width: 0,
}

export const ContentDimensionsContext = createContext(unknownDimensions)

export const useContentDimensions = () => useContext(ContentDimensionsContext)

/** Readers see the first size, and every change, one drawing late. */
export function ContentDimensionsProvider({children}: {children: ReactNode}) {
  const {height, width} = useWindowDimensions()
  const [dimensions, setDimensions] = useState(unknownDimensions)
  // Before the screen shows the drawing, so that phones never flash a tablet's layout.
  useLayoutEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- one drawing late on purpose
    setDimensions({
      height,
      matchMd: width < StyleConstants.BREAKPOINT_MD,
      matchSm: width < StyleConstants.BREAKPOINT_SM,
      matchXs: width < StyleConstants.BREAKPOINT_XS,
      width,
    })
  }, [height, width])
  return (
    <ContentDimensionsContext.Provider value={dimensions}>
      {children}
    </ContentDimensionsContext.Provider>
  )
}
