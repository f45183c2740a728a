/*
 * Shows the active group's tabs along the bottom of the screen, with the notification and paywall
 * menus stacked above them. The exported component decides whether the bar is mounted and whether
 * it slides in; `TabBar` runs the slide and lays out a `TabButton` for each entry of `tabs`. A
 * press is logged, reported to the caller if the tab was already selected, and then opens the
 * tab's screen. The selection belongs to the caller, so the highlight moves when a new `selected`
 * arrives.
 */
import Calendar from 'lucide-react-native/icons/calendar'
import MessageCircle from 'lucide-react-native/icons/message-circle'
import Users from 'lucide-react-native/icons/users'
import Zap from 'lucide-react-native/icons/zap'
import {type ComponentType, useEffect, useState} from 'react'
import {Animated, StyleSheet, Text, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {InAppNotification} from '@/features/notifications/banner/InAppNotification'
import {PaywallContextualMenu} from '@/features/payments/paywall/PaywallContextualMenu'
import {PaywallVisibilityContextProvider} from '@/features/payments/paywall/PaywallVisibilityContext'
import {SupportingMembershipsMenu} from '@/features/payments/promotion/SupportingMembershipsMenu'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import type {GroupTab} from '@/model/navigation/tabs'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {ZorviNavigation} from '@/model/navigation/ZorviNavigation'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {ChoicePressable} from '@/ui/choices/ChoicePressable'
import {useBottomBar} from '@/ui/layout/bottomBars'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {withCount} from './badgeText'
import {IconWithBadge} from './IconWithBadge'
import {useTabBadge} from './useTabBadge'

type MobileBottomNavProps = {
  /** Called when the selected tab is pressed again. */
  onSelectedPress?: () => void
  selected?: GroupTab
  visible: boolean
}

export function MobileBottomNav({visible, ...bar}: MobileBottomNavProps) {
  // Slides in only when the user returns to a tab's first screen, not when Home opens.
  const [wasHidden, setWasHidden] = useState(!visible)
  // Setting state while rendering makes React render again at once, and the `!wasHidden` check
  // keeps that from looping. The flag is never reset: a bar that starts visible has false and
  // appears in place, but after being hidden once it has true and slides in on each return.
  if (!visible && !wasHidden) setWasHidden(true)
  // A hidden bar is unmounted along with the menus above it, so each return mounts a new `TabBar`
  // whose slide starts from the beginning.
  return visible ? <TabBar {...bar} slidesIn={wasHidden} /> : null
}

type Tab = {
  /** If absent, the group's picture is shown. */
  Icon?: ComponentType<{color?: string; size?: number}>
  label: TextKey
  /**
   * Gets the navigation and group ID at press time, since the list of tabs is built once, outside
   * any component.
   */
  open: (navigation: ZorviNavigation, communityId: string) => void
  tab: GroupTab
  testID: string
}

/**
 * The order here is the order on screen. Each `tab` value must be unique, as it serves as the
 * React key and is compared with `selected`.
 */
const tabs: readonly Tab[] = [
  {
    Icon: MessageCircle,
    label: 'screenTitles:topics',
    open: (navigation, communityId) => navigation.goToGroup_Topics(communityId),
    tab: 'topics',
    testID: TestId.GroupNav_Topics,
  },
  {
    Icon: Calendar,
    label: 'screenTitles:events',
    open: (navigation, communityId) => navigation.goToGroup_Events(communityId),
    tab: 'events',
    testID: TestId.GroupNav_Events,
  },
  {
    Icon: Zap,
    label: 'screenTitles:feed',
    open: (navigation, communityId) => navigation.goToDeepLink(ZorviLinks.GroupFeed(communityId)),
    tab: 'feed',
    testID: TestId.GroupNav_Feed,
  },
  {
    Icon: Users,
    label: 'screenTitles:members',
    open: (navigation, communityId) => navigation.goToGroup_Members(communityId),
    tab: 'members',
    testID: TestId.GroupNav_Members,
  },
  {
    label: 'screenTitles:groups',
    open: (navigation, communityId) => navigation.goToGroup_GroupSettings(communityId),
    tab: 'group',
    testID: TestId.GroupNav_Group,
  },
]

type TabBarProps = Omit<MobileBottomNavProps, 'visible'> & {slidesIn: boolean}

function TabBar({onSelectedPress, selected, slidesIn}: TabBarProps) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const communityId = useSelector(selectActiveCommunityId)
  const bar = useBottomBar()
  const {bottom} = useSafeAreaInsets()
  // Created once per mount, so a later change of `slidesIn` has no effect. Progress 0 gives a
  // bottom margin of -100, which pushes the bar down out of view; 0.5 gives -50, and 1 gives 0,
  // its resting place.
  const [slideProgress] = useState(() => new Animated.Value(slidesIn ? 0 : 1))

  useEffect(() => {
    const duration = ANIMATIONS_DISABLED ? 0 : 500
    // The native driver can't animate layout properties such as `marginBottom`, so it must stay
    // off. A bar that starts at 1 runs from 1 to 1 and doesn't move.
    Motion.timing(slideProgress, {duration, toValue: 1, useNativeDriver: false}).start()
  }, [ANIMATIONS_DISABLED, slideProgress])

  // The bottom inset pads the row of tabs, and an inset of 0 falls back to 8, because `||` treats
  // 0 as absent. An inset of 34 would be kept as it is.
  return (
    <Animated.View
      role="navigation"
      style={{
        marginBottom: slideProgress.interpolate({inputRange: [0, 1], outputRange: [-100, 0]}),
      }}
    >
      <PaywallVisibilityContextProvider>
        <SupportingMembershipsMenu communityId={communityId} />
        <InAppNotification />
        <PaywallContextualMenu communityId={communityId} />
      </PaywallVisibilityContextProvider>
      <View ref={bar} role="tablist" style={[styles.bar, {paddingBottom: bottom || 8}]}>
        {tabs.map(tab => (
          <TabButton
            {...tab}
            isSelected={tab.tab === selected}
            key={tab.tab}
            onSelectedPress={tab.tab === selected ? onSelectedPress : undefined}
          />
        ))}
      </View>
    </Animated.View>
  )
}

/**
 * Widens the touch area only upwards and downwards: the tabs share the full width of the row, so
 * extra room at the sides would overlap their neighbours.
 */
const tabHitSlop = {bottom: 10, top: 10}

type TabButtonProps = Tab & {isSelected: boolean; onSelectedPress?: () => void}

function TabButton({Icon, isSelected, label, onSelectedPress, open, tab, testID}: TabButtonProps) {
  const communityId = useSelector(selectActiveCommunityId)
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  // Read here for the spoken label, while `IconWithBadge` reads the same hook for the visible
  // badge. A label `Events` with 3 new items is announced as `Events, 3`.
  const badge = useTabBadge(tab)
  const color = isSelected ? NewPalette.fg : NewPalette.grey[500]
  return (
    <ChoicePressable
      accessibilityLabel={withCount(t(label), badge.text)}
      hitSlop={tabHitSlop}
      isChosen={isSelected}
      onPress={() => {
        logger.logEvent(AnalyticsEvent.NAV_BOTTOM_TAB_PRESSED, {tab})
        // Passed to the selected tab only, and called before `open`, which runs for selected and
        // unselected tabs alike.
        onSelectedPress?.()
        open(navigation, communityId)
      }}
      role="tab"
      style={styles.tab}
      testID={testID}
    >
      <IconWithBadge badgeType={tab} color={color} icon={Icon} />
      <Text allowFontScaling={false} numberOfLines={1} style={[styles.label, {color}]}>
        {t(label)}
      </Text>
    </ChoicePressable>
  )
}

const styles = StyleSheet.create({
  bar: {
    backgroundColor: NewPalette.bg,
    borderTopColor: NewPalette.grey[200],
    borderTopWidth: 1,
    flexDirection: 'row',
  },
  label: {fontFamily: StyleConstants.FONT_FAMILY, fontSize: 12, fontWeight: '500', marginTop: 4},
  tab: {
    alignItems: 'center',
    flex: 1,
    height: StyleConstants.MOBILE_BOTTOM_NAV_HEIGHT,
    justifyContent: 'center',
  },
})
