import {type ReactNode, useDeferredValue} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import type {StackName} from '@/model/navigation/stackRoots'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {BackButton} from '@/ui/layout/header/BackButton'
import {CoverFrame} from '@/ui/layout/header/CoverFrame'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {MobileTopNav} from '../bars/MobileTopNav'
import {AndroidDrawerBehavior} from '../drawer/AndroidDrawerBehavior'
import {HiddenWhenCovered} from './HiddenWhenCovered'
import {OpenScreen} from './OpenScreen'
import {useIsTabOpened} from './useIsTabOpened'

function DiscoveryBar() {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  if (!isSignedIn) {
    return (
      <MobileHeader
        left={<BackButton />}
        maxWidth="100%"
        title={t('groupDiscovery:findGroups')}
        titleStyle={styles.title}
      />
    )
  }
  return (
    <MobileTopNav
      left={<BackButton onPress={() => navigation.openDrawer()} />}
      style={styles.plainBar}
      title={t('groupDiscovery:discover')}
      titleStyle={styles.title}
    />
  )
}

type TabFrameProps = {children: ReactNode; stack: StackName}

/**
 * Wraps a tab's first screen: shows the top bar at once, and the content when the tab is first
 * opened. On the home tab, Android's back button opens the drawer instead of leaving the app.
 */
function TabFrame({children, stack}: TabFrameProps) {
  // Deferred, so that the bar renders at once when the user presses the tab.
  const shouldRenderContent = useDeferredValue(useIsTabOpened())
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  const isHome = stack === 'TopicsStack' || stack === 'DiscoveryStack'
  return (
    <View style={styles.screen}>
      {stack === 'DiscoveryStack' ? <DiscoveryBar /> : <MobileTopNav />}
      {isHome && isSignedIn && <AndroidDrawerBehavior />}
      {shouldRenderContent && <View style={styles.screen}>{children}</View>}
    </View>
  )
}

const framedStacks = new Set<StackName>([
  'DiscoveryStack',
  'EventsStack',
  'GroupFeedStack',
  'GroupSettingsStack',
  'MembersStack',
  'TopicsStack',
])

/** Lists and forms. On tablets, their headers, content and buttons are in one column. */
const columnStacks = new Set<StackName>(['GroupAdminStack', 'MyAccountStack'])

/** The layout around a stack's screens. A tab's first screen gets a frame with the top bar. */
export const layoutOfScreen = (stack: StackName, isFirst: boolean) => {
  const isFramed = isFirst && framedStacks.has(stack)
  return ({children}: {children: ReactNode}) => (
    <HiddenWhenCovered>
      <OpenScreen>
        {isFramed ? (
          <TabFrame stack={stack}>{children}</TabFrame>
        ) : (
          <CoverFrame>
            {columnStacks.has(stack) ? (
              <View style={styles.screen}>
                <ZorviContainer maxWidth={StyleConstants.COLUMN}>{children}</ZorviContainer>
              </View>
            ) : (
              children
            )}
          </CoverFrame>
        )}
      </OpenScreen>
    </HiddenWhenCovered>
  )
}

const styles = StyleSheet.create({
  plainBar: {borderBottomWidth: 0},
  screen: {backgroundColor: NewPalette.bg, flex: 1},
  title: {fontSize: 20, fontWeight: '600'},
})
