import {createContext, type ReactNode, useContext, useLayoutEffect, useState} from 'react'
import {useWindowDimensions} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'

/** The window's size. Each flag is true below its breakpoint: `matchXs` under 600 points, for example. */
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

/** The first render has no dimensions, and changes arrive one render late. */
export function ContentDimensionsProvider({children}: {children: ReactNode}) {
  const {height, width} = useWindowDimensions()
  const [dimensions, setDimensions] = useState(unknownDimensions)
  // A layout effect runs before the frame is painted, so phones never flash the tablet layout.
  useLayoutEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- one render late on purpose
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
