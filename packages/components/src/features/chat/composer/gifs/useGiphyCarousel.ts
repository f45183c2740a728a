import {useState} from 'react'
import {useWindowDimensions} from 'react-native'

/** The state of the GIF search. It closes when the window's width changes. */
export const useGiphyCarousel = () => {
  const {width} = useWindowDimensions()
  const [search, setSearch] = useState('')
  const [shownAtWidth, setShownAtWidth] = useState(0)
  return {
    giphyVisible: shownAtWidth === width,
    search,
    setSearch,
    show: (isShown: boolean) => {
      setSearch('')
      setShownAtWidth(isShown ? width : 0)
    },
  }
}
