import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import type {LinkQuery} from '@/model/navigation/links/pathSegments'
import type {StackName} from '@/model/navigation/stackRoots'
import {allScreens} from '../screens'

export type LinkTarget = {
  /** Fixed params, in addition to the ids in the path. */
  params?: Readonly<Record<string, boolean | string>>
  pattern: string
  /** The query parameters that the screen accepts. */
  query?: LinkQuery
  /** The names of the navigators, outermost first, and then of the screen. */
  screens: string[]
}

/**
 * Placeholder for the parents of personal stacks: the topics tab, or DiscoveryStack for users
 * without a group.
 */
export const personalParent = '(personal)'

/** The navigators around a stack, outermost first. */
const parentsOfStack: Partial<Record<StackName, string[]>> = {
  DirectChatStack: [personalParent],
  EventsStack: ['Home'],
  GroupAdminStack: ['Home', 'GroupSettingsStack'],
  GroupFeedStack: ['Home'],
  GroupSettingsStack: ['Home'],
  MembersStack: ['Home'],
  MyAccountStack: [personalParent],
  MyEventsStack: [personalParent],
  NotificationCenterStack: [personalParent],
  TopicsStack: ['Home'],
}

const pathToStack = (stack: StackName) => [...(parentsOfStack[stack] ?? []), stack]

/** The names of a screen's main stack and the navigators around it. */
export const findPathToStackOf = (name: string) => {
  const [, entry] = allScreens.find(([screen]) => screen === name) ?? []
  const mainStack = entry?.stacks.find(stack => stack !== 'everywhere')
  const stack = entry?.links?.[0]?.stack ?? mainStack
  return stack && pathToStack(stack)
}

/**
 * Maps paths to screens. The address bar shows a screen's first pattern. The order doesn't matter:
 * literal segments take precedence over ids.
 */
export const LinkTable: LinkTarget[] = [
  ...allScreens.flatMap(([name, {links = [], query}]) =>
    links.map(({params, pattern, stack}) => ({
      params,
      pattern,
      query,
      screens: [...pathToStack(stack), name],
    })),
  ),
  // Signed-in users of the app don't need these pages, so they get Home.
  ...[Routes.Home, Routes.GetTheApp, Routes.Login].map(pattern => ({pattern, screens: ['Home']})),
]
