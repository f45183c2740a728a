export type Home = 'discovery' | 'events' | 'group'

type HomeSituation = {
  /** What the person would see if they came home now; null as long as that isn't known. */
  due: Home | null
  hasActiveGroup: boolean
  /** A way led here since the last look. */
  isOpenedAnew: boolean
  shown: Home | null
}

/**
 * Whoever looks for a group goes on with that when a request of theirs is approved meanwhile, or an
 * event comes up: home changes when it is opened, or when a group becomes the active one.
 */
export const shownHome = ({due, hasActiveGroup, isOpenedAnew, shown}: HomeSituation) => {
  const isGroupEntered = due === 'group' && hasActiveGroup
  const isGroupGone = shown === 'group' && due !== 'group'
  return !shown || isOpenedAnew || isGroupEntered || isGroupGone ? due : shown
}
