/*
 * Connects the tab's content to the navigator. The focus state and the referrer are read here and
 * passed down as props, so GroupSettings can be rendered without a navigator, as its tests do.
 */
import {useIsFocused, useRoute, useScrollToTop} from '@react-navigation/native'
import {type ComponentRef, useRef} from 'react'
import type {ScrollView} from 'react-native'
import {PaywallVisibilityContextProvider} from '@/features/payments/paywall/PaywallVisibilityContext'
import type {RouteOf} from '@/model/navigation/screenTable'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {TestId} from '@/ui/testIds/TestId'
import {GroupSettings} from './GroupSettings'

/** The group tab: invitations, milestones, album, benefits and documents. */
export function GroupSettingsScreen() {
  // The route may be opened without params, hence the optional access below.
  const {params} = useRoute<RouteOf<'GroupSettingsScreen'>>()
  const isFocused = useIsFocused()
  const scrollView = useRef<ComponentRef<typeof ScrollView>>(null)
  // Scrolls back to the top when the user presses the tab that is already open.
  useScrollToTop(scrollView)
  return (
    <PaywallVisibilityContextProvider>
      <DropShadowScrollView hasBottomBar ref={scrollView} testID={TestId.GroupSettings_ScrollView}>
        <GroupSettings focused={isFocused} referrer={params?.referrer} />
      </DropShadowScrollView>
    </PaywallVisibilityContextProvider>
  )
}
