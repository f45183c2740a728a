import type {FlashListRef, ViewToken} from '@shopify/flash-list'
import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {type EventListItem, findRowOfTime} from './buildEventList'

type ListToScroll = {
  defaultScrollIndex: number
  items: readonly EventListItem[]
  searchText: string
}

/** Leaves room for the sticky heading. */
const spaceForHeading = 24
/** ms after which the list returns to the current events when a search ends */
const delayAfterSearch = 1000

/** Scrolls the event list to the current events, to search results or to a day selected in the calendar. */
export const useScrolledList = ({defaultScrollIndex, items, searchText}: ListToScroll) => {
  const list = useRef<FlashListRef<EventListItem>>(null)
  const [isPresentShown, setIsPresentShown] = useState(true)
  /** An object, so that selecting the same day again scrolls again. */
  const [picked, setPicked] = useState<{time: number}>()

  const scrollTo = (index: number, animated: boolean, viewOffset = 0) =>
    void list.current?.scrollToIndex({animated, index, viewOffset})

  const scrollToDefault = useEffectEvent(() => scrollTo(defaultScrollIndex, false))
  const isSearching = searchText !== ''
  useEffect(() => {
    if (isSearching) scrollToDefault()
  }, [defaultScrollIndex, isSearching, items.length, searchText])
  useEffect(
    () => (isSearching ? () => void setTimeout(scrollToDefault, delayAfterSearch) : undefined),
    [isSearching],
  )

  const scrollToTime = useEffectEvent((time: number) =>
    scrollTo(findRowOfTime(items, time), true, -spaceForHeading),
  )
  // Runs again when older events are loaded above, to keep the selected day in view.
  useEffect(() => {
    if (picked) scrollToTime(picked.time)
  }, [items, picked])

  return {
    /** Called when the user scrolls, so that the list no longer returns to the selected day. */
    clearPickedTime: () => setPicked(undefined),
    isPresentShown,
    list,
    handleViewableItemsChanged: ({viewableItems}: {viewableItems: ViewToken<EventListItem>[]}) => {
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
