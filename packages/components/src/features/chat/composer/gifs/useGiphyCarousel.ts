import {useState} from 'react'
import {useWindowDimensions} from 'react-native'

/** The state of the GIF search. It closes when the window's width changes. */
export const useGiphyCarousel = () => {
  const {width} = useWindowDimensions()
  const [search, setSearch] = useState('')
  const [shownAtWidth, setShownAtWidth] = useState(0)
  const giphyVisible = shownAtWidth === width
  // Otherwise, the search would reopen when the phone is rotated back.
  if (shownAtWidth > 0 && !giphyVisible) setShownAtWidth(0)
  return {
    giphyVisible,
    search,
    setSearch,
    show: (isShown: boolean) => {
      setSearch('')
      setShownAtWidth(isShown ? width : 0)
    },
  }
}
