import {accountScreens} from '@/features/account/accountScreens'
import {adminScreens} from '@/features/admin/adminScreens'
import {authScreens} from '@/features/auth/authScreens'
import {chatScreens} from '@/features/chat/chatScreens'
import {contentScreens} from '@/features/content/contentScreens'
import {eventEditorScreens} from '@/features/eventEditor/eventEditorScreens'
import {eventPageScreens} from '@/features/eventPage/eventPageScreens'
import {eventScreens} from '@/features/events/eventScreens'
import {groupScreens} from '@/features/groups/groupScreens'
import {inviteScreens} from '@/features/invites/inviteScreens'
import {joiningScreens} from '@/features/joining/joiningScreens'
import {mediaScreens} from '@/features/media/mediaScreens'
import {memberScreens} from '@/features/members/memberScreens'
import {newGroupScreens} from '@/features/newGroup/newGroupScreens'
import {notificationScreens} from '@/features/notifications/notificationScreens'
import {paidMembershipScreens} from '@/features/paidMembership/paidMembershipScreens'
import {paymentScreens} from '@/features/payments/paymentScreens'
import {roleScreens} from '@/features/roles/roleScreens'
import {topicScreens} from '@/features/topics/topicScreens'
import type {Screen, ScreenName, ScreenNamed, ScreenTable} from '@/model/navigation/screenTable'
import {StackRoots, type StackName} from '@/model/navigation/stackRoots'
import {ControlsScreen} from './ControlsScreen'
import {NotFoundScreen} from './NotFoundScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      ControlsScreen: undefined
      NotFoundScreen: undefined
    }
  }
}

const ownScreens = {
  ControlsScreen: {component: () => ControlsScreen, stacks: []},
  NotFoundScreen: {component: () => NotFoundScreen, stacks: []},
} satisfies ScreenTable

/** Every screen of the app. The type check fails if a declared screen name is missing here. */
const screens: {[Name in ScreenName]: ScreenNamed<Name>} = {
  ...accountScreens,
  ...adminScreens,
  ...authScreens,
  ...chatScreens,
  ...contentScreens,
  ...eventEditorScreens,
  ...eventPageScreens,
  ...eventScreens,
  ...groupScreens,
  ...inviteScreens,
  ...joiningScreens,
  ...mediaScreens,
  ...memberScreens,
  ...newGroupScreens,
  ...notificationScreens,
  ...ownScreens,
  ...paidMembershipScreens,
  ...paymentScreens,
  ...roleScreens,
  ...topicScreens,
}

export const allScreens = Object.entries<Screen>(screens)

export const screenOf = (name: ScreenName) => screens[name].component

/** Stacks that also contain all screens marked "everywhere". */
const stacksWithSharedScreens = new Set<StackName>([
  'DiscoveryStack',
  'EventsStack',
  'GroupAdminStack',
  'GroupFeedStack',
  'GroupSettingsStack',
  'InviteStack',
  'MembersStack',
  'MyEventsStack',
  'NewGroupStack',
  'TopicsStack',
])

/** The settings of a group are for the active one. */
export const isGroupSettings = (name: string) =>
  Object.hasOwn(screens, name) &&
  !!screens[name as ScreenName].links?.some(link => link.stack === 'GroupAdminStack')

/**
 * "My events" stays open when a link opens another group, so from there the settings open in the stack around it,
 * which doesn't stay.
 */
const isHiddenIn = (stack: StackName, name: string) =>
  stack === 'MyEventsStack' && isGroupSettings(name)

const contains = (stack: StackName, name: string, screen: Screen) =>
  screen.stacks.includes(stack) ||
  screen.links?.some(link => link.stack === stack) ||
  (stacksWithSharedScreens.has(stack) &&
    screen.stacks.includes('everywhere') &&
    !isHiddenIn(stack, name))

/** The screens of a stack, starting with its first one. */
export const screensOfStack = (stack: StackName) => {
  const root = StackRoots[stack]
  const others = allScreens.filter(
    ([name, screen]) => name !== root && contains(stack, name, screen),
  )
  return [[root, screens[root]] as const, ...others]
}
