/*
 * Lays out the header's buttons and gives each its badge, label and action. `Tool` is the shared
 * button, which guards against repeated taps, draws the badge and adds it to the accessibility
 * label. `ToolBelt` reads the counts from the store; a signed-out user gets the account button
 * alone, which then leads to the sign-in screen. `AccountPicture` fills that button with a photo
 * or a plain icon, and marks it if an account tip is due.
 */
import Bell from 'lucide-react-native/icons/bell'
import Calendar from 'lucide-react-native/icons/calendar'
import MessageSquare from 'lucide-react-native/icons/message-square'
import User from 'lucide-react-native/icons/user'
import {type ComponentType, type ReactNode, use} from 'react'
import {Keyboard, Pressable, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {
  useAddEmailNotificationEligibility,
  useAddPhoneNumberNotificationEligibility,
} from '@/features/account/accountTips'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveUserProfilePhotoUri} from '@/model/auth/settings/userSettingsSelectors'
import {selectUnreadPrivateChats} from '@/model/chat/threadsSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {selectInAppBadges} from '@/model/store/uiSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {NotificationDot} from '@/ui/badges/NotificationDot'
import {touchPadding} from '@/ui/buttons/touchPadding'
import {usePress} from '@/ui/buttons/usePress'
import {usePressGuard} from '@/ui/buttons/usePressGuard'
import {ContentDimensionsContext} from '@/ui/layout/ContentDimensions'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {Avatar} from '@/ui/people/Avatar'
import {TestId} from '@/ui/testIds/TestId'
import {badgeText, withCount} from './badgeText'
import {CornerBadge} from './CornerBadge'

/** Below this width, the buttons move closer together to leave room for the title. */
const narrowWidth = 360

type ToolProps = {
  /**
   * Takes precedence over `children`, which are drawn only if there is no icon.
   */
  Icon?: ComponentType<{color?: string; size?: number}>
  /**
   * Neither 0 nor an empty text shows a badge. Numbers are passed on in full, so callers that want
   * `9+` must apply `badgeText` first.
   */
  badge?: number | string
  children?: ReactNode
  label: string
  onPress: () => void
  testID: string
}

function Tool({Icon, badge, children, label, onPress, testID}: ToolProps) {
  // The guard wraps the whole action, so a quick second tap neither navigates nor logs again.
  const press = usePress(onPress, usePressGuard())
  // `!!` turns a count of 0 into false. Without it, `0 && …` would yield the number itself, and
  // React Native can't render a bare number outside a `Text`.
  return (
    <Pressable
      accessibilityLabel={withCount(label, badge)}
      onPress={press}
      role="button"
      style={touchPadding(10)}
      testID={testID}
    >
      <View>
        {Icon ? <Icon color={NewPalette.fg} size={24} /> : children}
        {!!badge && <CornerBadge style={styles.besideIcon} value={badge} />}
      </View>
    </Pressable>
  )
}

/** Buttons for the user's inbox, events, direct chats and account, whichever group is open. */
export function ToolBelt() {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  // The counts default to 0 because they may be absent from the store, while `incompletePayments`
  // is only tested for being truthy and needs no default.
  const {incompletePayments, inboxNotifications = 0, myEvents = 0} = useSelector(selectInAppBadges)
  const {t} = useTranslation()
  const unreadChats = useSelector(selectUnreadPrivateChats)
  const {width} = use(ContentDimensionsContext)

  // A width of 359 gets the tighter gap of 14; from 360 on, the gap is one and a half times the
  // standard spacing.
  return (
    <View style={[styles.tools, width < narrowWidth && styles.narrowTools]}>
      {isSignedIn && (
        <>
          <Tool
            Icon={Bell}
            badge={inboxNotifications}
            label={t('userSettings:notifications')}
            onPress={() => {
              Keyboard.dismiss()
              // Logs the count as it was last rendered, before navigation. It is sent even if it
              // is 0 and no badge was visible.
              logger.logEvent(AnalyticsEvent.TopNav_NotificationCenter, {
                badgeCount: inboxNotifications,
              })
              navigation.goToNotificationCenterScreen()
            }}
            testID={TestId.TopNav_NotificationCenter}
          />
          <Tool
            Icon={Calendar}
            badge={myEvents}
            label={t('events:myEvents')}
            onPress={() => {
              Keyboard.dismiss()
              logger.logEvent(AnalyticsEvent.TOP_NAV_MY_EVENTS)
              navigation.goToMyEventsScreen()
            }}
            testID={TestId.TopNav_MyEvents}
          />
          <Tool
            Icon={MessageSquare}
            badge={badgeText(unreadChats)}
            label={t('chats:directChats')}
            onPress={() => {
              logger.logEvent(AnalyticsEvent.TOP_NAV_PRIVATE_CHATS)
              navigation.goToDirectChats()
            }}
            testID="direct-chats-button"
          />
        </>
      )}
      <Tool
        badge={incompletePayments ? '!' : ''}
        label={t('userSettings:account')}
        onPress={() => {
          // Logged for signed-out users too, as the choice between account and sign-in comes after
          // it.
          logger.logEvent(AnalyticsEvent.TOP_NAV_MY_ACCOUNT)
          if (isSignedIn) navigation.goToMyAccountScreen()
          else navigation.goToAuthScreen()
        }}
        testID={TestId.TopNav_MyAccount}
      >
        <AccountPicture />
      </Tool>
    </View>
  )
}

function AccountPicture() {
  const photoUrl = useSelector(selectActiveUserProfilePhotoUri)
  const userId = useSelector(selectActiveUserId)
  // Both eligibility hooks must run on each render, in the same order. Calling the second one
  // inside the `||` below would skip it whenever the first is true, and placing either after the
  // early return would break React's rules for hooks.
  const needsEmail = useAddEmailNotificationEligibility({
    userInteractionId: 'UserSettings_EmailTipImpression',
  })
  const needsPhoneNumber = useAddPhoneNumberNotificationEligibility({
    userInteractionId: 'UserSettings_PhoneTipImpression',
  })
  const hasTip = needsEmail || needsPhoneNumber
  // `Avatar` draws the tip's mark itself, so the separate dot below is needed only for the plain
  // icon.
  if (userId && photoUrl)
    return <Avatar showNotificationIndicator={hasTip} size={36} userId={userId} />
  // Reached when signed out, and also by signed-in users without a photo.
  return (
    <View>
      <User color={NewPalette.fg} size={24} />
      {hasTip && <NotificationDot style={styles.besideHead} />}
    </View>
  )
}

/**
 * `right: undefined` cancels the -8 set by `CornerBadge`. With both edges given, they would fix
 * the badge's width, whatever the length of its text.
 */
const styles = StyleSheet.create({
  besideHead: {right: -10, top: -8},
  // Anchored on the left, so that wider badges grow away from the icon.
  besideIcon: {left: 14, right: undefined, top: -10},
  narrowTools: {gap: 14},
  tools: {...ViewStyles.Row, gap: StyleConstants.SPACING * 1.5},
})
