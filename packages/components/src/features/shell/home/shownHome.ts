import {StackRoots} from '@/model/navigation/stackRoots'

export type Home = 'discovery' | 'events' | 'group'

type HomeSituation = {
  /** What the person would see if they came home now; null as long as that isn't known. */
  due: Home | null
  /** A group has become the active one since the last look. */
  isGroupEntered: boolean
  /** A way led here since the last look. */
  isOpenedAnew: boolean
  shown: Home | null
}

/**
 * Whoever looks for a group goes on with that when a request of theirs is approved meanwhile, or an
 * event comes up: home changes when it is opened, or when a group becomes the active one.
 */
export const shownHome = ({due, isGroupEntered, isOpenedAnew, shown}: HomeSituation) => {
  const isGroupGone = shown === 'group' && due !== 'group'
  return !shown || isOpenedAnew || isGroupEntered || isGroupGone ? due : shown
}

const homeOfRoot = new Map<string, Home>([
  [StackRoots.DiscoveryStack, 'discovery'],
  [StackRoots.MyEventsStack, 'events'],
])

/** What a home showed that was left and comes back, told by the first screen in it. */
export const homeLeftWith = (firstScreen = '') => homeOfRoot.get(firstScreen) ?? null
