import {createDrawerNavigator} from '@react-navigation/drawer'
import {useIsFocused} from '@react-navigation/native'
import type {ReactNode} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {hasTestTools} from '@/model/navigation/hasTestTools'
import {ActiveRouteContains, type StateOfRoutes} from '@/model/navigation/routeState'
import {t} from '@/translations/translate'
import {hasUnsavedChanges} from '@/ui/forms/unsavedForms'
import {Drawer, DrawerAreas} from './drawer/Drawer'
import {HomeScreen} from './home/HomeScreen'
import {screenOf} from './screens'
import {
  DiscoveryStack,
  InviteStack,
  NewGroupStack,
  ReferZorviStack,
  SignedOutStack,
} from './stacks/stacks'

const DrawerTree = createDrawerNavigator()

/** Unmounts an area when the user leaves it, which cancels its pending work. */
function WhileFocused({children}: {children: ReactNode}) {
  return useIsFocused() ? children : null
}

const areaOf = (state: StateOfRoutes) => DrawerAreas.find(area => ActiveRouteContains(state, area))

export function DrawerNavigator() {
  const {DEVELOPER_SETTINGS} = useZorviConfig()
  const communityId = useSelector(selectActiveCommunityId)
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  const noSwipe = {swipeEnabled: false}

  return (
    <CommunityContextProvider communityId={communityId}>
      <DrawerTree.Navigator
        UNSTABLE_router={areas => ({
          getStateForAction: (state, action, options) => {
            const next = areas.getStateForAction(state, action, options)
            const open = next?.routes[next.index ?? next.routes.length - 1]
            const isLeaving = open && open.key !== state.routes[state.index]?.key
            // Forms ask when their screen is removed, but an area that the user leaves only unmounts.
            return isLeaving && hasUnsavedChanges() ? ({routes: [open]} as typeof next) : next
          },
        })}
        backBehavior="history"
        drawerContent={({navigation, state}) =>
          isSignedIn && <Drawer navigation={navigation} openArea={areaOf(state)} />
        }
        initialRouteName={isSignedIn ? 'Home' : 'SignedOutStack'}
        screenLayout={({children}) => <WhileFocused>{children}</WhileFocused>}
        screenOptions={{
          drawerType: 'slide',
          headerShown: false,
          overlayAccessibilityLabel: t('shared:close'),
          overlayColor: '#0009',
        }}
      >
        <DrawerTree.Screen getComponent={() => DiscoveryStack} name="DiscoveryStack" />
        <DrawerTree.Screen getComponent={() => NewGroupStack} name="NewGroupStack" />
        <DrawerTree.Screen getComponent={() => ReferZorviStack} name="ReferZorviStack" />
        <DrawerTree.Screen component={HomeScreen} name="Home" />
        <DrawerTree.Screen getComponent={screenOf('NotFoundScreen')} name="NotFoundScreen" />
        <DrawerTree.Screen
          getComponent={() => SignedOutStack}
          name="SignedOutStack"
          options={noSwipe}
        />
        <DrawerTree.Screen getComponent={() => InviteStack} name="InviteStack" options={noSwipe} />
        {hasTestTools() && (
          <DrawerTree.Screen getComponent={screenOf('ResetAppScreen')} name="ResetAppScreen" />
        )}
        {DEVELOPER_SETTINGS && hasTestTools() && (
          <DrawerTree.Screen
            getComponent={screenOf('ControlsScreen')}
            name="ControlsScreen"
            options={noSwipe}
          />
        )}
      </DrawerTree.Navigator>
    </CommunityContextProvider>
  )
}
