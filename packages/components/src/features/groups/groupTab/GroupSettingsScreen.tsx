import {type RouteProp, useIsFocused, useRoute, useScrollToTop} from '@react-navigation/native'
import {type ComponentRef, useRef} from 'react'
import {type ScrollView, StyleSheet, View} from 'react-native'
import {DropShadowScrollView} from '../../../ui/layout/DropShadowScrollView'
import {NewPalette} from '../../../ui/look/palette'
import {TestId} from '../../../ui/testIds/TestId'
import {MobileTopNav} from '../../shell/bars/MobileTopNav'
import {useIsTabOpened} from '../../shell/useIsTabOpened'
import {PaywallVisibilityContextProvider} from '../../standIns/payments'
import {GroupSettings} from './GroupSettings'

type GroupSettingsRoute = RouteProp<{GroupSettingsScreen: {referrer?: string} | undefined}>

/** The group as its members see it: who it is, how far they have come, what it offers. */
export function GroupSettingsScreen() {
  const {params} = useRoute<GroupSettingsRoute>()
  const isFocused = useIsFocused()
  const isOpened = useIsTabOpened()
  const scrollView = useRef<ComponentRef<typeof ScrollView>>(null)
  useScrollToTop(scrollView)
  return (
    <PaywallVisibilityContextProvider>
      <View style={styles.screen}>
        <MobileTopNav />
        {isOpened && (
          <DropShadowScrollView ref={scrollView} testID={TestId.GroupSettings_ScrollView}>
            <GroupSettings focused={isFocused} referrer={params?.referrer} />
          </DropShadowScrollView>
        )}
      </View>
    </PaywallVisibilityContextProvider>
  )
}

const styles = StyleSheet.create({screen: {backgroundColor: NewPalette.bg, flex: 1}})
