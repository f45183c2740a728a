import {
  createNativeStackNavigator,
  type NativeStackNavigationOptions,
} from '@react-navigation/native-stack'
import type {ComponentType} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '../../config/ZorviConfigContext'
import {NewPalette} from '../../ui/look/palette'
import {CommunityContextProvider} from '../groups/CommunityContext'
import {
  selectActiveCommunityMember,
  selectActiveUserIsAdminInActiveCommunity,
} from '../members/memberSelectors'
import {hasTestTools} from '../navigation/hasTestTools'
import {LoadingScreen} from '../../ui/layout/LoadingScreen'
import {screenOf} from './screens'
import {CommonScreens, NewGroupScreens, StackScreenOptions, TopNavScreens} from './sharedScreens'
import {type StackName, StackRoots} from '../navigation/stackRoots'
import {useDynamicDrawerLock} from './useDynamicDrawerLock'

const Stack = createNativeStackNavigator()

const screenOptions: Record<string, NativeStackNavigationOptions> = {
  CommunityPhotoAlbumScreen: {contentStyle: {backgroundColor: NewPalette.fg}},
}

/** Stacks that open inside other stacks. */
const nestedStacks: Record<string, ComponentType> = {
  DirectChatStack,
  GroupAdminStack,
  MyAccountStack,
  MyEventsStack,
  NotificationCenterStack,
}

function ScreenStack({name, screens = []}: {name: StackName; screens?: readonly string[]}) {
  const config = useZorviConfig()
  const root = StackRoots[name]
  return (
    <Stack.Navigator initialRouteName={root} screenOptions={StackScreenOptions(config)}>
      {[root, ...screens].map(screen => (
        <Stack.Screen
          getComponent={
            Object.hasOwn(nestedStacks, screen) ? () => nestedStacks[screen] : screenOf(screen)
          }
          key={screen}
          name={screen}
          options={screenOptions[screen]}
        />
      ))}
    </Stack.Navigator>
  )
}

export function TopicsStack() {
  const own = ['TopicsChatScreen', 'CreateTopicScreen', 'ManageTopicScreen']
  return <ScreenStack name="TopicsStack" screens={[...own, ...TopNavScreens, ...CommonScreens]} />
}

export function EventsStack() {
  return (
    <ScreenStack
      name="EventsStack"
      screens={['EventMediaAlbumScreen', ...TopNavScreens, ...CommonScreens]}
    />
  )
}

export function GroupFeedStack() {
  const own = [
    'GroupFeed_EventScreen',
    'GroupFeed_EventChatScreen',
    'GroupFeed_ManageTopicScreen',
    'GroupFeed_TopicScreen',
  ]
  return (
    <ScreenStack name="GroupFeedStack" screens={[...own, ...TopNavScreens, ...CommonScreens]} />
  )
}

export function MembersStack() {
  return (
    <ScreenStack
      name="MembersStack"
      screens={['LeaderBoardScreen', ...TopNavScreens, ...CommonScreens]}
    />
  )
}

export function GroupSettingsStack() {
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)
  // A link to a leader's screen waits there until the person's part in the group is known.
  const isUnknown = useSelector(selectActiveCommunityMember) === null
  const own = [
    'WaiverViewScreen',
    ...(isAdmin || isUnknown ? ['GroupAdminStack'] : []),
    'DocumentViewScreen',
    'DocumentWriteScreen',
    'DocumentAddScreen',
    'CommunityPhotoAlbumScreen',
    'SelectableAlbumScreen',
    'AddBenefitScreen',
    'BenefitDetailsScreen',
    'ManageBenefitScreen',
    'BenefitChatScreen',
  ]
  return (
    <ScreenStack name="GroupSettingsStack" screens={[...own, ...TopNavScreens, ...CommonScreens]} />
  )
}

function GroupAdminStack() {
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)
  if (!isAdmin) return <LoadingScreen />
  const own = [
    'PaidMembersDashboardScreen',
    'PaymentsDashboardScreen',
    'PrivateMemberInfoScreen',
    'MemberRolesScreen',
    'LinkSettingsScreen',
    'MailchimpSettingsScreen',
    'ViewFeedbackAdminScreen',
    'WaiverAdminScreen',
    'WelcomeMessageAdminScreen',
  ]
  return <ScreenStack name="GroupAdminStack" screens={[...own, ...CommonScreens]} />
}

export function DiscoveryStack() {
  useDynamicDrawerLock()
  return (
    <ScreenStack
      name="DiscoveryStack"
      screens={[...NewGroupScreens, ...TopNavScreens, ...CommonScreens]}
    />
  )
}

export function NewGroupStack() {
  useDynamicDrawerLock()
  return <ScreenStack name="NewGroupStack" screens={CommonScreens} />
}

export function ReferZorviStack() {
  useDynamicDrawerLock()
  return <ScreenStack name="ReferZorviStack" />
}

export function InviteStack() {
  return <ScreenStack name="InviteStack" screens={CommonScreens} />
}

/** A person's own events belong to no group, whichever one is active. */
export function MyEventsStack() {
  return (
    <CommunityContextProvider communityId="">
      <ScreenStack name="MyEventsStack" screens={CommonScreens} />
    </CommunityContextProvider>
  )
}

function DirectChatStack() {
  const own = ['NewChatScreen', 'AddUsersToChatScreen', 'DirectChatScreen', 'ChatDetailsScreen']
  return (
    <CommunityContextProvider communityId="">
      <ScreenStack name="DirectChatStack" screens={own} />
    </CommunityContextProvider>
  )
}

function MyAccountStack() {
  const own = [
    'AccountSettingsScreen',
    'ChangeLoginScreen',
    'ChangePasswordScreen',
    'EditPrivateInfoScreen',
    'MyGroupProfileScreen',
    'MyGroupSettingsScreen',
    'MyMembershipScreen',
    'MyProfileEditScreen',
    'MySettingsScreen',
    'MyPaymentsScreen',
    'NotificationSettingsScreen',
    'PhoneNumberVerificationScreen',
    'PhoneNumberVerificationCodeScreen',
    'PhoneNumberVerificationConfirmScreen',
    // Opened from the settings in a group; going back leads there.
    'WaiverViewScreen',
  ]
  return <ScreenStack name="MyAccountStack" screens={own} />
}

function NotificationCenterStack() {
  return <ScreenStack name="NotificationCenterStack" />
}

export function SignedOutStack() {
  return (
    <ScreenStack
      name="SignedOutStack"
      screens={['IntroductionScreen', ...(hasTestTools() ? ['TestScreen'] : [])]}
    />
  )
}
