import {memo, type ReactNode, useState} from 'react'
import {type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle} from 'react-native'
import type {MembershipStatusRecord} from '@/model/payments/membershipRecords'
import {t} from '@/translations/translate'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {DarkPalette, NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {Avatar} from '@/ui/people/Avatar'
import {useDeletedAccountName} from '@/ui/people/useDeletedAccountName'
import {useUserProfile} from '@/ui/people/useUserProfile'
import {SkeletonText} from '@/ui/skeletons/skeletons'
import {ExpandableText} from '@/ui/text/ExpandableText'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {MiniBadges} from '../badges/MiniBadges'
import {getPaidStatusLine} from './paidStatusLine'

export type MemberListItemCompactProps = {
  /** A separate button at the end of the row. */
  action?: ReactNode
  avatarSize?: number
  /** Rendered over the photo's lower right corner. */
  badge?: (userId: string) => ReactNode
  /** For dark backgrounds. */
  darkMode?: boolean
  fetchUserProfile?: boolean
  /** Defaults to the name in the user's profile. */
  fullName?: string
  /** Stretches the text to the remaining width. */
  fullWidth?: boolean
  isNew?: boolean
  membershipStatus?: MembershipStatusRecord | null
  nameSuffix?: string
  onPress?: () => void
  /** Defaults to the photo in the user's profile. */
  photoUrl?: string
  /** Content at the end of the row; pressing it presses the row. */
  right?: ReactNode
  showBadges?: boolean
  style?: StyleProp<ViewStyle>
  subtext?: string
  testID?: string
  textStyle?: StyleProp<TextStyle>
  userId: string
}

/** The app's standard single-line row for a user. */
export const MemberListItemCompact = memo(function MemberListItemCompact({
  action,
  avatarSize = 40,
  badge,
  darkMode = false,
  fetchUserProfile = false,
  fullName,
  fullWidth = true,
  isNew = false,
  membershipStatus,
  nameSuffix,
  onPress,
  photoUrl,
  right,
  showBadges = false,
  style,
  subtext,
  testID,
  textStyle,
  userId,
}: MemberListItemCompactProps) {
  // Without a name, the account may have been deleted, which only the profile shows.
  const isFetched = fetchUserProfile || !fullName
  const profile = useUserProfile(userId, {enabled: isFetched})
  const deletedAccountName = useDeletedAccountName(userId)
  const isLoading = fetchUserProfile && !profile && !deletedAccountName
  const [nameWidth] = useState(() => Math.round(30 + Math.random() * 70))
  const name = fullName || profile?.fullName || deletedAccountName
  const statusLine = membershipStatus && getPaidStatusLine(membershipStatus)
  const color = darkMode ? DarkPalette.fg : NewPalette.fg
  const row = (
    <FadingPressable
      disabled={!onPress || isLoading}
      onPress={onPress}
      role={onPress && 'button'}
      style={[styles.row, action ? styles.withAction : style]}
      testID={testID}
    >
      <View>
        <Avatar
          fetchUserProfile={isFetched}
          photoUrl={photoUrl}
          size={avatarSize}
          userId={userId}
        />
        {badge && <View style={styles.badge}>{badge(userId)}</View>}
      </View>
      <View style={[styles.texts, fullWidth && styles.fullWidth]}>
        <View style={ViewStyles.Row}>
          {isLoading && !fullName ? (
            <SkeletonText width={`${nameWidth}%`} />
          ) : (
            <>
              <ZorviTypography color={color} numberOfLines={1} style={[styles.name, textStyle]}>
                {name}
              </ZorviTypography>
              {/* A separate text, which a long name doesn't cut off. */}
              {nameSuffix && (
                <ZorviTypography color={color} style={[styles.suffix, textStyle]}>
                  {nameSuffix}
                </ZorviTypography>
              )}
            </>
          )}
          {showBadges && <MiniBadges size={16} userId={userId} />}
        </View>
        {statusLine && (
          <ZorviTypography color={statusLine.color} variant="body2-regular">
            {statusLine.text}
          </ZorviTypography>
        )}
        {subtext ? (
          <ExpandableText
            color={NewPalette.grey[500]}
            linkTextVariant="body2-medium"
            numberOfLines={1}
            variant="body2-regular"
          >
            {subtext}
          </ExpandableText>
        ) : null}
      </View>
      {isNew && (
        <GreenBadge
          backgroundColor={NewPalette.primary.base}
          containerStyle={styles.isNew}
          size="small"
          value={t('members:new')}
        />
      )}
      {right && <View style={styles.right}>{right}</View>}
    </FadingPressable>
  )
  if (!action) return row
  return (
    <View style={[ViewStyles.Row, style]}>
      {row}
      {action}
    </View>
  )
})

const styles = StyleSheet.create({
  badge: {bottom: -4, position: 'absolute', right: -4},
  fullWidth: {flex: 1},
  isNew: {marginStart: 10},
  name: {flexShrink: 1},
  right: {alignItems: 'flex-end', flexShrink: 1, marginLeft: StyleConstants.SPACING / 3},
  row: {...ViewStyles.Row, paddingVertical: StyleConstants.SPACING / 3},
  suffix: {flexShrink: 0, marginStart: 4},
  texts: {flexShrink: 1, marginHorizontal: 8},
  withAction: {flex: 1},
})
