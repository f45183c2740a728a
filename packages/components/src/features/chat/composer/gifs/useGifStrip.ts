import {useState} from 'react'
import {useWindowDimensions} from 'react-native'

/** Whether GIFs are offered, and what for. A turned phone or a resized window closes them. */
export const useGifStrip = () => {
  const {width} = useWindowDimensions()
  const [search, setSearch] = useState('')
  const [shownAt, setShownAt] = useState(0)
  return {
    giphyVisible: shownAt === width,
    search,
    setSearch,
    show: (isShown: boolean) => {
      setSearch('')
      setShownAt(isShown ? width : 0)
    },
  }
}
