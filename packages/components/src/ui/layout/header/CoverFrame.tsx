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
  handleScroll: nothing as (event: NativeSyntheticEvent<NativeScrollEvent>) => void,
  isScrolledAway: false,
  measure: nothing as (event: LayoutChangeEvent) => void,
})

/**
 * For a page that may start with a cover image. The page's header overlays the cover, and gets a background
 * once the cover has been scrolled away.
 */
export function CoverFrame({children}: {children: ReactNode}) {
  const height = useRef(Infinity)
  const [isScrolledAway, setIsScrolledAway] = useState(false)
  const cover = useMemo(
    () => ({
      handleScroll: ({nativeEvent}: NativeSyntheticEvent<NativeScrollEvent>) =>
        setIsScrolledAway(
          nativeEvent.contentOffset.y > height.current - StyleConstants.MOBILE_HEADER_HEIGHT,
        ),
      isScrolledAway,
      measure: ({nativeEvent}: LayoutChangeEvent) => {
        height.current = nativeEvent.layout.height
      },
    }),
    [isScrolledAway],
  )
  return <CoverContext value={cover}>{children}</CoverContext>
}

/** The image at the top of a page. */
export const Cover = ({children}: {children: ReactNode}) => (
  <View onLayout={use(CoverContext).measure}>{children}</View>
)

/** Props for the list or scroll view that contains the cover. */
export const useCoverScroll = () => ({
  onScroll: use(CoverContext).handleScroll,
  scrollEventThrottle: 50,
})

export const useIsCoverScrolledAway = () => use(CoverContext).isScrolledAway

/**
 * What is behind the header's buttons: the cover image ("cover"), or the header's background once the image
 * has been scrolled away ("own"). Null outside such a header.
 */
export const HeaderBackgroundContext = createContext<'cover' | 'own' | null>(null)

/** Size of the round buttons on a cover image. */
export const coverButtonSize = 36
