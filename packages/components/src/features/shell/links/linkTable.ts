import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import type {LinkQuery} from '@/model/navigation/links/pathSegments'
import type {StackName} from '@/model/navigation/stackRoots'
import {allScreens} from '../screens'

export type LinkTarget = {
  /** What the screen gets beside the ids of the path. */
  params?: Readonly<Record<string, boolean | string>>
  pattern: string
  /** What the screen takes of the link's query. */
  query?: LinkQuery
  /** The navigators from the outermost one, then the screen. */
  screens: string[]
}

/** Stands for the place of a person's own areas: beside the group's topics, or without a group. */
export const personalPlace = '(personal)'

/** The navigators around a stack, from the outermost one. */
const aroundStack: Partial<Record<StackName, string[]>> = {
  DirectChatStack: [personalPlace],
  EventsStack: ['Home'],
  GroupAdminStack: ['Home', 'GroupSettingsStack'],
  GroupFeedStack: ['Home'],
  GroupSettingsStack: ['Home'],
  MembersStack: ['Home'],
  MyAccountStack: [personalPlace],
  MyEventsStack: [personalPlace],
  NotificationCenterStack: [personalPlace],
  TopicsStack: ['Home'],
}

const placeOfStack = (stack: StackName) => [...(aroundStack[stack] ?? []), stack]

/** The navigators of the stack that a screen belongs to first of all. */
export const findHome = (name: string) => {
  const [, entry] = allScreens.find(([screen]) => screen === name) ?? []
  const own = entry?.stacks.find(stack => stack !== 'everywhere')
  const stack = entry?.links?.[0]?.stack ?? own
  return stack && placeOfStack(stack)
}

/**
 * Which screen a path opens. A screen's first pattern is the one that the address bar shows. The
 * order doesn't matter: a fixed word wins over an id.
 */
export const LinkTable: LinkTarget[] = [
  ...allScreens.flatMap(([name, {links = [], query}]) =>
    links.map(({params, pattern, stack}) => ({
      params,
      pattern,
      query,
      screens: [...placeOfStack(stack), name],
    })),
  ),
  // Whoever opens these has the app and is signed in.
  ...[Routes.Home, Routes.GetTheApp, Routes.Login].map(pattern => ({pattern, screens: ['Home']})),
]
