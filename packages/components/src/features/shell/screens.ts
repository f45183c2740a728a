import type {ComponentType} from 'react'
import {IntroductionScreen} from '../auth/screens/IntroductionScreen'
import {LoginScreen} from '../auth/screens/LoginScreen'
import {ResetAppScreen} from '../auth/screens/ResetAppScreen'
import {TestScreen} from '../auth/screens/TestScreen'
import {GroupFeedScreen} from '../groups/feed/GroupFeedScreen'
import {NewMemberOnboardingScreen} from '../groups/onboarding/NewMemberOnboardingScreen'
import {CommunityPageScreen} from '../groups/groupPage/CommunityPageScreen'
import {EditCommunityPageScreen} from '../groups/groupPage/EditCommunityPageScreen'
import {GroupPaywallScreen} from '../groups/groupPage/GroupPaywallScreen'
import {GroupSettingsScreen} from '../groups/groupTab/GroupSettingsScreen'
import {MembersTab} from '../members/MembersTab'
import {placeholderFor} from '../standIns/placeholderScreens'
import {ControlsScreen} from './ControlsScreen'

/**
 * The component of each route. It is answered by a function, so that a screen's code runs when the
 * screen first opens. A route that is missing here belongs to an area that is not built yet.
 */
const screens: Record<string, () => ComponentType> = {
  ControlsScreen: () => ControlsScreen,
  EditCommunityPageScreen: () => EditCommunityPageScreen,
  GroupFeedScreen: () => GroupFeedScreen,
  GroupPageScreen: () => CommunityPageScreen,
  GroupPaywallScreen: () => GroupPaywallScreen,
  GroupSettingsScreen: () => GroupSettingsScreen,
  IntroductionScreen: () => IntroductionScreen,
  LoginScreen: () => LoginScreen,
  MembersScreen: () => MembersTab,
  NewMemberOnboardingScreen: () => NewMemberOnboardingScreen,
  ResetAppScreen: () => ResetAppScreen,
  TestScreen: () => TestScreen,
}

export const screenOf = (name: string): (() => ComponentType) =>
  screens[name] ?? (() => placeholderFor(name))
