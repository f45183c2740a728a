import {createNativeStackNavigator} from '@react-navigation/native-stack'
import type {ComponentType} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {selectActiveUserIsAdminInActiveCommunity} from '@/model/members/memberSelectors'
import {hasTestTools} from '@/model/navigation/hasTestTools'
import {type StackName, TopNavScreens} from '@/model/navigation/stackRoots'
import {useHasUnsavedForm} from '@/ui/forms/unsavedForms'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {useDynamicDrawerLock} from '../drawer/useDynamicDrawerLock'
import {screensOfStack} from '../screens'
import {useHasAdminStack} from '../useHasAdminStack'
import {HiddenWhenCovered} from './HiddenWhenCovered'
import {StackScreenOptions} from './stackScreenOptions'
import {layoutOfScreen} from './TabFrame'

const Stack = createNativeStackNavigator()

/** Stacks that open inside other stacks. */
const nestedStacks = {
  DirectChatStack,
  GroupAdminStack,
  MyAccountStack,
  MyEventsStack,
  NotificationCenterStack,
} satisfies Partial<Record<StackName, ComponentType>>

type ScreenStackProps = {inner?: readonly (keyof typeof nestedStacks)[]; name: StackName}

function ScreenStack({inner = [], name}: ScreenStackProps) {
  const config = useZorviConfig()
  const [root, ...others] = screensOfStack(name)
  // TestScreen exists only with the local emulators.
  const shown = others.filter(([screen]) => screen !== 'TestScreen' || hasTestTools())
  return (
    <Stack.Navigator
      initialRouteName={root[0]}
      screenLayout={({children}) => <HiddenWhenCovered>{children}</HiddenWhenCovered>}
      screenOptions={StackScreenOptions(config)}
    >
      {[root, ...shown].map(([screen, definition]) => (
        <Stack.Screen
          getComponent={definition.component}
          key={screen}
          layout={layoutOfScreen(name, screen === root[0])}
          name={screen}
          options={definition.options}
        />
      ))}
      {inner.map(stack => (
        <Stack.Screen getComponent={() => nestedStacks[stack]} key={stack} name={stack} />
      ))}
    </Stack.Navigator>
  )
}

export function TopicsStack() {
  return <ScreenStack inner={TopNavScreens} name="TopicsStack" />
}

export function EventsStack() {
  return <ScreenStack inner={TopNavScreens} name="EventsStack" />
}

export function GroupFeedStack() {
  return <ScreenStack inner={TopNavScreens} name="GroupFeedStack" />
}

export function MembersStack() {
  return <ScreenStack inner={TopNavScreens} name="MembersStack" />
}

const stacksForLeaders = ['GroupAdminStack', ...TopNavScreens] as const

export function GroupSettingsStack() {
  const hasAdminStack = useHasAdminStack()
  return (
    <ScreenStack
      inner={hasAdminStack ? stacksForLeaders : TopNavScreens}
      name="GroupSettingsStack"
    />
  )
}

function GroupAdminStack() {
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)
  // A leader who loses the role while typing keeps the text until they leave.
  const hasUnsavedForm = useHasUnsavedForm()
  return isAdmin || hasUnsavedForm ? <ScreenStack name="GroupAdminStack" /> : <LoadingScreen />
}

export function DiscoveryStack() {
  useDynamicDrawerLock()
  return <ScreenStack inner={TopNavScreens} name="DiscoveryStack" />
}

export function NewGroupStack() {
  useDynamicDrawerLock()
  return <ScreenStack name="NewGroupStack" />
}

export function ReferZorviStack() {
  useDynamicDrawerLock()
  return <ScreenStack name="ReferZorviStack" />
}

export function InviteStack() {
  return <ScreenStack name="InviteStack" />
}

/** The user's events come from all groups, so this stack doesn't depend on the active one. */
export function MyEventsStack() {
  return (
    <CommunityContextProvider communityId="">
      <ScreenStack name="MyEventsStack" />
    </CommunityContextProvider>
  )
}

function DirectChatStack() {
  return (
    <CommunityContextProvider communityId="">
      <ScreenStack name="DirectChatStack" />
    </CommunityContextProvider>
  )
}

function MyAccountStack() {
  return <ScreenStack name="MyAccountStack" />
}

function NotificationCenterStack() {
  return <ScreenStack name="NotificationCenterStack" />
}

export function SignedOutStack() {
  return <ScreenStack name="SignedOutStack" />
}
