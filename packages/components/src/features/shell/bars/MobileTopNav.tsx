/*
 * Builds the header: connection and version banners first, then a row with the drawer button or
 * the caller's replacement, an optional title, and the `ToolBelt`. The active group's profile
 * supplies the picture and the fallback title. `matchXs` chooses between a compact form, where a
 * large group picture stands for the name, and a wider one with a menu icon, a small picture and
 * the title.
 */
import Menu from 'lucide-react-native/icons/menu'
import {type ReactNode, use} from 'react'
import {
  Keyboard,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {selectNewGroupIds} from '@/model/auth/settings/userSettingsSelectors'
import {selectActiveCommunityProfile} from '@/model/groups/communitiesSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {selectInAppBadges} from '@/model/store/uiSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Squircle} from '@/ui/cards/Squircle'
import {ContentDimensionsContext} from '@/ui/layout/ContentDimensions'
import {ConnectionStatusBar} from '@/ui/layout/notes/ConnectionStatusBar'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {badgeText, withCount} from './badgeText'
import {CornerBadge} from './CornerBadge'
import {NewCodeVersionBar} from './NewCodeVersionBar'
import {ToolBelt} from './ToolBelt'

type MobileTopNavProps = {
  /** Replaces the drawer button. */
  left?: ReactNode
  style?: StyleProp<ViewStyle>
  title?: string
  titleStyle?: StyleProp<TextStyle>
}

export function MobileTopNav({left, style, title, titleStyle}: MobileTopNavProps) {
  const {top} = useSafeAreaInsets()
  const {communityName = ''} = useSelector(selectActiveCommunityProfile)
  const {matchXs} = use(ContentDimensionsContext)
  // `??` falls back to the group's name only if no title was passed. An empty title is kept, and
  // so hides the text.
  const shownTitle = title ?? communityName
  // On the narrowest layout, the title needs a `left` replacement to be shown; next to the drawer
  // button it is left out, even if the caller passed one.
  const hasTitle = shownTitle !== '' && (!!left || !matchXs)
  // The top inset pads the outer frame, not the row, so that the banners also start below the
  // system's status bar.
  return (
    <View style={[styles.frame, {paddingTop: top}]}>
      <ConnectionStatusBar />
      <NewCodeVersionBar />
      <View style={[styles.bar, style]}>
        <View style={styles.left}>
          {left ?? <DrawerButton isNarrow={matchXs} />}
          {hasTitle && (
            <ZorviTypography
              maxFontSizeMultiplier={1.4}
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
  const navigation = useZorviNavigation()
  const {communityName, iconUrl} = useSelector(selectActiveCommunityProfile)
  const {communityLastActivity = {}} = useSelector(selectInAppBadges)
  const newGroupIds = useSelector(selectNewGroupIds)
  const {t} = useTranslation()
  // Counts the groups that have activity, not the amount of activity in each, and adds the new
  // groups: 3 and 8 make 11, shown as `9+`. With nothing new the text is empty, which removes both
  // the badge and its part of the accessibility label.
  const badge = badgeText(Object.keys(communityLastActivity).length + newGroupIds.length)

  return (
    <FadingPressable
      accessibilityLabel={withCount(t('groupDiscovery:myGroups'), badge)}
      hitSlop={4}
      onPress={() => {
        // Closes an open keyboard first, so that it doesn't stay up over the drawer.
        Keyboard.dismiss()
        navigation.openDrawer()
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
        {badge !== '' && <CornerBadge value={badge} />}
      </View>
      {!isNarrow && <Squircle imageUri={iconUrl} label={communityName} size={32} />}
    </FadingPressable>
  )
}

/**
 * Both `left` and `title` may shrink, so a long name is cut to its one line instead of pushing the
 * tools out of the row.
 */
const styles = StyleSheet.create({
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
})
