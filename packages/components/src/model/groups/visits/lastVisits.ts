import {atom, useAtom, useAtomValue, useSetAtom} from 'jotai'
import {useEffect, useState} from 'react'
import {useSelector, useStore} from 'react-redux'
import {IncrementCommunityImpression} from '@/model/analytics/counters'
import {
  EventsScreenLastViewedTimestampSelector,
  MembersScreenLastViewedTimestampSelector,
  selectCommunityImpressionMetricsLoaded,
  selectContentScreenLastViewedTimestamp,
  TopicsScreenLastViewedTimestampSelector,
} from '@/model/analytics/userEventsSelectors'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'

export type VisitedScreen = 'content' | 'events' | 'members' | 'topics'

type LastVisits = Record<VisitedScreen, number>

const counterNames: Record<VisitedScreen, string> = {
  content: 'ContentScreen',
  events: 'EventsScreen',
  members: 'MembersScreen',
  topics: 'TopicsScreen',
}

const readLastVisits = (state: RootState): LastVisits => ({
  content: selectContentScreenLastViewedTimestamp(state),
  events: EventsScreenLastViewedTimestampSelector(state),
  members: MembersScreenLastViewedTimestampSelector(state),
  topics: TopicsScreenLastViewedTimestampSelector(state),
})

/** By user and group. Read once per session, so that new items keep their badge after the visit. */
const lastVisitsAtom = atom<Partial<Record<string, LastVisits>>>({})

/** When the user last visited the screens of the active group before this session; undefined until loaded. */
export const useLastVisits = (communityId: string) => {
  const store = useStore<RootState>()
  const userId = useSelector(selectActiveUserId)
  const isLoaded = useSelector(selectCommunityImpressionMetricsLoaded)[communityId] === true
  const setLastVisits = useSetAtom(lastVisitsAtom)
  const key = `${userId} ${communityId}`
  const lastVisits = useAtomValue(lastVisitsAtom)[key]

  useEffect(() => {
    if (!communityId || !isLoaded) return
    setLastVisits(previous =>
      previous[key] ? previous : {...previous, [key]: readLastVisits(store.getState())},
    )
  }, [communityId, isLoaded, key, setLastVisits, store])
  return isLoaded ? lastVisits : undefined
}

/**
 * Whether the user sees the group's tab. Each group has its own home screen. After switching groups, the
 * previous group's home stays visible for a moment, which must not count as a visit to the new group.
 */
export const useIsTabVisible = (communityId: string, isFocused: boolean) => {
  const [homeId, setHomeId] = useState(communityId)
  if (homeId !== communityId && (!homeId || !isFocused)) setHomeId(communityId)
  return isFocused && communityId === homeId
}

/**
 * Records a visit to one of the active group's tabs when it gains and when it loses focus. Waits until the
 * time of the previous visit was loaded. Otherwise, this visit would overwrite it, and no item would count as
 * new.
 */
export const useCountVisits = (screen: VisitedScreen, communityId: string, isFocused: boolean) => {
  const dispatch = useAppDispatch()
  const isKnown = useLastVisits(communityId) !== undefined
  const isVisible = useIsTabVisible(communityId, isFocused)
  useEffect(() => {
    if (!isKnown || !isVisible) return undefined
    const count = () =>
      void dispatch(IncrementCommunityImpression(communityId, counterNames[screen]))
    count()
    return count
  }, [communityId, dispatch, isKnown, isVisible, screen])
}

const openedItemsAtom = atom<ReadonlySet<string>>(new Set<string>())

/** The items that the user has opened in this session, which therefore are no longer new. */
export const useOpenedItems = () => {
  const userId = useSelector(selectActiveUserId)
  const [opened, setOpened] = useAtom(openedItemsAtom)
  const keyOf = (itemId: string) => `${userId} ${itemId}`
  return {
    addOpened: (itemId: string) => setOpened(previous => new Set([...previous, keyOf(itemId)])),
    isOpened: (itemId: string) => opened.has(keyOf(itemId)),
  }
}
