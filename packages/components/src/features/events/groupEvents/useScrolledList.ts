import type {FlashListRef, ViewToken} from '@shopify/flash-list'
import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {type EventListItem, findRowOfTime} from './buildEventList'

type ListToScroll = {
  defaultScrollIndex: number
  items: readonly EventListItem[]
  searchText: string
}

/** Above the shown row there is room for the heading that sticks to the top. */
const roomAbove = 24

/** Moves the list of events: to the present, to what a search finds, and to a picked day. */
export const useScrolledList = ({defaultScrollIndex, items, searchText}: ListToScroll) => {
  const list = useRef<FlashListRef<EventListItem>>(null)
  const [isPresentShown, setIsPresentShown] = useState(true)
  /** An object of its own each time: the same day can be picked again. */
  const [picked, setPicked] = useState<{time: number}>()

  const scrollTo = (index: number, animated: boolean, viewOffset = 0) =>
    void list.current?.scrollToIndex({animated, index, viewOffset})

  const showPresent = useEffectEvent(() => scrollTo(defaultScrollIndex, false))
  const wasSearching = useRef(false)
  useEffect(() => {
    const isSearching = searchText !== ''
    if (isSearching || wasSearching.current) showPresent()
    wasSearching.current = isSearching
  }, [defaultScrollIndex, items.length, searchText])

  const showTime = useEffectEvent((time: number) =>
    scrollTo(findRowOfTime(items, time), true, -roomAbove),
  )
  // Older events arrive page by page above the picked day, which stays in view.
  useEffect(() => {
    if (picked) showTime(picked.time)
  }, [items, picked])

  return {
    /** Whoever moves the list elsewhere is done with the day that they had picked. */
    forgetPickedTime: () => setPicked(undefined),
    isPresentShown,
    list,
    noteVisibleItems: ({viewableItems}: {viewableItems: ViewToken<EventListItem>[]}) => {
      const shown = viewableItems.map(({index}) => index)
      setIsPresentShown(
        !shown.length ||
          shown.includes(defaultScrollIndex) ||
          shown.includes(defaultScrollIndex + 1),
      )
    },
    pickTime: (time: number) => setPicked({time}),
    scrollTo,
  }
}
