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

/** By person and group; taken once in a run of the app, so that what is new stays marked. */
const lastVisitsAtom = atom<Partial<Record<string, LastVisits>>>({})

/** When the person was last on the active group's screens before now; undefined until known. */
export const useLastVisits = (communityId: string) => {
  const store = useStore<RootState>()
  const userId = useSelector(selectActiveUserId)
  const isLoaded = useSelector(selectCommunityImpressionMetricsLoaded)[communityId] === true
  const setLastVisits = useSetAtom(lastVisitsAtom)
  const key = `${userId} ${communityId}`
  const lastVisits = useAtomValue(lastVisitsAtom)[key]

  useEffect(() => {
    if (!communityId || !isLoaded) return
    setLastVisits(known =>
      known[key] ? known : {...known, [key]: readLastVisits(store.getState())},
    )
  }, [communityId, isLoaded, key, setLastVisits, store])
  return isLoaded ? lastVisits : undefined
}

/**
 * Whether somebody looks at the group's tab. Each group has a home of its own: that of the group before
 * is seen for a moment after another one was opened, and nobody looks at the new group there.
 */
export const useIsTabVisible = (communityId: string, isFocused: boolean) => {
  const [homeId, setHomeId] = useState(communityId)
  if (homeId !== communityId && (!homeId || !isFocused)) setHomeId(communityId)
  return isFocused && communityId === homeId
}

/**
 * Counts a visit of one of the active group's tabs when it gains the focus and when it loses it. It
 * waits until the time of the visit before is known: what came since would not be new any more.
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

/** What the person has opened in this run and is therefore no longer new. */
export const useOpenedItems = () => {
  const userId = useSelector(selectActiveUserId)
  const [opened, setOpened] = useAtom(openedItemsAtom)
  const keyOf = (itemId: string) => `${userId} ${itemId}`
  return {
    addOpened: (itemId: string) => setOpened(known => new Set([...known, keyOf(itemId)])),
    isOpened: (itemId: string) => opened.has(keyOf(itemId)),
  }
}
