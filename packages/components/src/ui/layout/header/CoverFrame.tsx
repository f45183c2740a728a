import {createContext, type ReactNode, use, useMemo, useRef, useState} from 'react'
import {
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  View,
} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'

const nothing = () => undefined

const CoverContext = createContext({
  followScroll: nothing as (event: NativeSyntheticEvent<NativeScrollEvent>) => void,
  isPassed: false,
  measure: nothing as (event: LayoutChangeEvent) => void,
})

/**
 * Around a page that may begin with a cover. The page's header lies over it, and gets a ground of its
 * own as soon as the cover has been scrolled away.
 */
export function CoverFrame({children}: {children: ReactNode}) {
  const height = useRef(Infinity)
  const [isPassed, setIsPassed] = useState(false)
  const cover = useMemo(
    () => ({
      followScroll: ({nativeEvent}: NativeSyntheticEvent<NativeScrollEvent>) =>
        setIsPassed(
          nativeEvent.contentOffset.y > height.current - StyleConstants.MOBILE_HEADER_HEIGHT,
        ),
      isPassed,
      measure: ({nativeEvent}: LayoutChangeEvent) => {
        height.current = nativeEvent.layout.height
      },
    }),
    [isPassed],
  )
  return <CoverContext value={cover}>{children}</CoverContext>
}

/** The picture with which a page begins. */
export const Cover = ({children}: {children: ReactNode}) => (
  <View onLayout={use(CoverContext).measure}>{children}</View>
)

/** For the list or scroll view that begins with a cover. */
export const useCoverScroll = () => ({
  onScroll: use(CoverContext).followScroll,
  scrollEventThrottle: 50,
})

export const useIsCoverPassed = () => use(CoverContext).isPassed

/**
 * What the header around a button lies on: a picture, or, once that has been scrolled away, a ground of
 * its own, where a button made for a picture would be pale. Null in any other place.
 */
export const HeaderGroundContext = createContext<'cover' | 'own' | null>(null)

/** The round buttons over a cover are all as large as this. */
export const coverButtonSize = 36
