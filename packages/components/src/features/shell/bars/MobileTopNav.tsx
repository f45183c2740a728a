import Bell from 'lucide-react-native/icons/bell'
import Calendar from 'lucide-react-native/icons/calendar'
import Menu from 'lucide-react-native/icons/menu'
import MessageSquare from 'lucide-react-native/icons/message-square'
import User from 'lucide-react-native/icons/user'
import {type ComponentType, type ReactNode, use} from 'react'
import {
  Keyboard,
  Pressable,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {GreenBadge} from '../../../ui/badges/GreenBadge'
import {NotificationDot} from '../../../ui/badges/NotificationDot'
import {touchRoom} from '../../../ui/buttons/touchRoom'
import {Squircle} from '../../../ui/cards/Squircle'
import {ContentDimensionsContext} from '../../../ui/layout/ContentDimensions'
import {NewPalette} from '../../../ui/look/palette'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {ViewStyles} from '../../../ui/look/viewStyles'
import {Avatar} from '../../../ui/people/Avatar'
import {TestId} from '../../../ui/testIds/TestId'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../analytics/LoggingContext'
import {selectActiveUserId} from '../../auth/authSelectors'
import {selectActiveUserProfilePhotoUri, selectNewGroupIds} from '../../auth/userSettingsSelectors'
import {selectActiveCommunityProfile} from '../../groups/communitiesSelectors'
import {CommunityContextProvider} from '../../groups/CommunityContext'
import {selectUnreadPrivateChats} from '../../chat/threadsSelectors'
import {selectInAppBadges} from '../../store/uiSelectors'
import {useAppDispatch} from '../../store/useAppDispatch'
import {
  useAddEmailNotificationEligibility,
  useAddPhoneNumberNotificationEligibility,
} from '../../account/accountTips'
import {badgeText, withCount} from './badgeText'
import {ConnectionStatusBar} from '../../../ui/layout/ConnectionStatusBar'
import {NewCodeVersionBar} from './NewCodeVersionBar'
import {usePressGuard} from '../../../ui/buttons/usePressGuard'
import {useZorviNavigation} from '../../navigation/useZorviNavigation'

/** Narrower ones would cut a title of one word. */
const smallPhone = 360

type MobileTopNavProps = {
  /** Takes the place of the drawer button. */
  left?: ReactNode
  style?: StyleProp<ViewStyle>
  title?: string
  titleStyle?: StyleProp<TextStyle>
}

export function MobileTopNav({left, style, title, titleStyle}: MobileTopNavProps) {
  const {top} = useSafeAreaInsets()
  const {communityName = ''} = useSelector(selectActiveCommunityProfile)
  const {matchXs} = use(ContentDimensionsContext)
  const shownTitle = title ?? communityName
  const hasTitle = shownTitle !== '' && (!!left || !matchXs)
  return (
    <View style={[styles.frame, {paddingTop: top}]}>
      <ConnectionStatusBar />
      <NewCodeVersionBar />
      <View style={[styles.bar, style]}>
        <View style={styles.left}>
          {left ?? <DrawerButton isNarrow={matchXs} />}
          {hasTitle && (
            <ZorviTypography
              numberOfLines={1}
              style={[styles.title, titleStyle]}
              variant="title1-bold"
            >
              {shownTitle}
            </ZorviTypography>
          )}
        </View>
        <CommunityContextProvider communityId="">
          <ToolBelt />
        </CommunityContextProvider>
      </View>
    </View>
  )
}

function DrawerButton({isNarrow}: {isNarrow: boolean}) {
  const dispatch = useAppDispatch()
  const navigation = useZorviNavigation()
  const {communityName, iconUrl} = useSelector(selectActiveCommunityProfile)
  const {communityLastActivity = {}} = useSelector(selectInAppBadges)
  const newGroupIds = useSelector(selectNewGroupIds)
  const {t} = useTranslation()
  const badge = badgeText(Object.keys(communityLastActivity).length + newGroupIds.length)

  return (
    <Pressable
      accessibilityLabel={withCount(t('groupDiscovery:myGroups'), badge)}
      hitSlop={4}
      onPress={() => {
        Keyboard.dismiss()
        dispatch(navigation.openDrawer())
      }}
      role="button"
      style={styles.drawerButton}
      testID="drawer-button"
    >
      <View>
        {isNarrow ? (
          <Squircle imageUri={iconUrl} label={communityName} size={50} />
        ) : (
          <Menu color={NewPalette.fg} size={36} />
        )}
        {badge !== '' && <GreenBadge containerStyle={styles.badge} size="tiny" value={badge} />}
      </View>
      {!isNarrow && <Squircle imageUri={iconUrl} label={communityName} size={32} />}
    </Pressable>
  )
}

type ToolProps = {
  Icon?: ComponentType<{color?: string; size?: number}>
  badge?: number | string
  children?: ReactNode
  label: string
  onPress: () => void
  testID: string
}

function Tool({Icon, badge, children, label, onPress, testID}: ToolProps) {
  const guard = usePressGuard()
  return (
    <Pressable
      accessibilityLabel={withCount(label, badge)}
      onPress={() => guard(onPress)}
      role="button"
      style={touchRoom(10)}
      testID={testID}
    >
      <View>
        {Icon ? <Icon color={NewPalette.fg} size={24} /> : children}
        {!!badge && (
          <GreenBadge
            containerStyle={[styles.badge, styles.besideIcon]}
            size="tiny"
            value={badge}
          />
        )}
      </View>
    </Pressable>
  )
}

/** The ways to what is the person's own, whichever group is open. */
function ToolBelt() {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  const {incompletePayments, inboxNotifications = 0, myEvents = 0} = useSelector(selectInAppBadges)
  const {t} = useTranslation()
  const unreadChats = useSelector(selectUnreadPrivateChats)
  const {width} = use(ContentDimensionsContext)

  return (
    <View style={[styles.tools, width < smallPhone && styles.closeTools]}>
      {isSignedIn && (
        <>
          <Tool
            Icon={Bell}
            badge={inboxNotifications}
            label={t('userSettings:notifications')}
            onPress={() => {
              Keyboard.dismiss()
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
  const needsEmail = useAddEmailNotificationEligibility({
    userInteractionId: 'UserSettings_EmailTipImpression',
  })
  const needsPhoneNumber = useAddPhoneNumberNotificationEligibility({
    userInteractionId: 'UserSettings_PhoneTipImpression',
  })
  const hasTip = needsEmail || needsPhoneNumber
  if (userId && photoUrl)
    return <Avatar showNotificationIndicator={hasTip} size={36} userId={userId} />
  return (
    <View>
      <User color={NewPalette.fg} size={24} />
      {hasTip && <NotificationDot style={styles.besideHead} />}
    </View>
  )
}

const styles = StyleSheet.create({
  badge: {
    borderColor: NewPalette.bg,
    borderWidth: 2,
    boxSizing: 'content-box',
    position: 'absolute',
    right: -8,
    top: -8,
  },
  besideHead: {right: -10, top: -8},
  // It grows away from the icon.
  besideIcon: {left: 14, right: undefined, top: -10},
  bar: {
    ...ViewStyles.Row,
    borderBottomColor: NewPalette.grey[200],
    borderBottomWidth: 1,
    gap: StyleConstants.SPACING,
    height: StyleConstants.MOBILE_HEADER_HEIGHT,
    justifyContent: 'space-between',
    paddingHorizontal: StyleConstants.SPACING,
  },
  drawerButton: {...ViewStyles.Row, gap: StyleConstants.SPACING},
  frame: {backgroundColor: NewPalette.bg},
  left: {...ViewStyles.Row, flexShrink: 1, gap: StyleConstants.SPACING / 2},
  title: {flexShrink: 1},
  closeTools: {gap: 20},
  tools: {...ViewStyles.Row, gap: StyleConstants.SPACING * 1.5},
})
