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
import {paidStatusLine} from './paidStatusLine'

export type MemberListItemCompactProps = {
  /** A button of its own at the end of the row. */
  action?: ReactNode
  avatarSize?: number
  /** Laid over the lower right corner of the photo. */
  badge?: (userId: string) => ReactNode
  /** The row lies on a dark ground. */
  darkMode?: boolean
  fetchUserProfile?: boolean
  /** By default the name in the person's profile. */
  fullName?: string
  /** The text takes the width that the row has left. */
  fullWidth?: boolean
  isNew?: boolean
  membershipStatus?: MembershipStatusRecord | null
  nameSuffix?: string
  onPress?: () => void
  /** By default the photo in the person's profile. */
  photoUrl?: string
  /** Belongs to the row: a press on it is one on the row. */
  right?: ReactNode
  showBadges?: boolean
  style?: StyleProp<ViewStyle>
  subtext?: string
  testID?: string
  textStyle?: StyleProp<TextStyle>
  userId: string
}

/** One person on one line, wherever the app lists people. */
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
  // Records lose the name of whoever deletes their account: only the profile tells that they did.
  const isFetched = fetchUserProfile || !fullName
  const profile = useUserProfile(userId, {enabled: isFetched})
  const goneName = useDeletedAccountName(userId)
  const isWaiting = isFetched && !profile && !goneName
  const [nameWidth] = useState(() => Math.round(30 + Math.random() * 70))
  const name = fullName || profile?.fullName || goneName
  const statusLine = membershipStatus && paidStatusLine(membershipStatus)
  const row = (
    <FadingPressable
      disabled={!onPress || isWaiting}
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
          {isWaiting && !fullName ? (
            <SkeletonText width={`${nameWidth}%`} />
          ) : (
            <ZorviTypography
              color={darkMode ? DarkPalette.fg : NewPalette.fg}
              numberOfLines={1}
              style={[styles.name, textStyle]}
            >
              {nameSuffix ? `${name} ${nameSuffix}` : name}
            </ZorviTypography>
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
  texts: {flexShrink: 1, marginHorizontal: 8},
  withAction: {flex: 1},
})
