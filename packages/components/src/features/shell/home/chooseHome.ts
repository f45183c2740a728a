import {StackRoots} from '@/model/navigation/stackRoots'

export type Home = 'discovery' | 'events' | 'group'

type HomeSituation = {
  /** What Home would show if it opened now; null until known. */
  target: Home | null
  /** A group became active since the last render. */
  isGroupEntered: boolean
  /** Home was opened again since the last render. */
  isReopened: boolean
  current: Home | null
}

/**
 * Decides what Home shows. It changes only when Home opens, or when a group becomes active or is
 * gone. So a group search isn't interrupted when a join request is approved, for example.
 */
export const chooseHome = ({target, isGroupEntered, isReopened, current}: HomeSituation) => {
  const isGroupGone = current === 'group' && target !== 'group'
  return !current || isReopened || isGroupEntered || isGroupGone ? target : current
}

const homeOfRoot = new Map<string, Home>([
  [StackRoots.DiscoveryStack, 'discovery'],
  [StackRoots.MyEventsStack, 'events'],
])

/** Recognizes by its first screen what a previous Home showed. */
export const findHomeByFirstScreen = (firstScreen = '') => homeOfRoot.get(firstScreen) ?? null
