import type {ReactNode} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {StyleConstants} from '../../ui/look/styleConstants'
import {ViewStyles} from '../../ui/look/viewStyles'
import {NewPalette} from '../../ui/look/palette'
import {Avatar} from '../../ui/people/Avatar'
import {useUserProfile} from '../../ui/people/useUserProfile'
import {SkeletonText} from '../../ui/skeletons/skeletons'
import {ZorviTypography} from '../../ui/text/ZorviTypography'

type MemberRowProps = {
  avatarSize?: number
  fetchUserProfile?: boolean
  onPress?: () => void
  subtext?: string
  userId: string
}

/** Waits for the members area: a plain row, which can't be pressed yet. */
export function MemberListItemCompact({
  avatarSize = 40,
  fetchUserProfile = false,
  subtext,
  userId,
}: MemberRowProps) {
  const profile = useUserProfile(userId, {enabled: fetchUserProfile})
  return (
    <View style={styles.row}>
      <Avatar fetchUserProfile={false} size={avatarSize} userId={userId} />
      <View style={styles.texts}>
        {profile ? (
          <ZorviTypography numberOfLines={1} variant="body1-medium">
            {profile.fullName}
          </ZorviTypography>
        ) : (
          <SkeletonText width={140} />
        )}
        {subtext ? (
          <ZorviTypography color={NewPalette.grey[500]} numberOfLines={1} variant="body2-regular">
            {subtext}
          </ZorviTypography>
        ) : null}
      </View>
    </View>
  )
}

type MemberStripProps = {
  bucketName: string
  communityId?: string
  compact?: boolean
  fetchUserProfile?: boolean
  label?: string
  loggingContext: string
  userIds: readonly string[]
}

/** Waits for the members area: plain people side by side, who can't be pressed yet. */
export function HorizontalMembersList({
  bucketName,
  fetchUserProfile = false,
  label,
  userIds,
}: MemberStripProps) {
  return (
    <View>
      {label ? (
        <ZorviTypography style={styles.stripLabel} variant="title2-semibold">
          {label}
        </ZorviTypography>
      ) : null}
      <ScrollView
        contentContainerStyle={styles.strip}
        horizontal
        showsHorizontalScrollIndicator={false}
      >
        {userIds.map((userId, index) => (
          <MemberTile
            fetchUserProfile={fetchUserProfile}
            key={userId}
            testID={`${bucketName}-${index + 1}`}
            userId={userId}
          />
        ))}
      </ScrollView>
    </View>
  )
}

function MemberTile(props: {fetchUserProfile: boolean; testID: string; userId: string}) {
  const {fetchUserProfile, testID, userId} = props
  const profile = useUserProfile(userId, {enabled: fetchUserProfile})
  return (
    <View style={styles.tile} testID={testID}>
      <Avatar fetchUserProfile={false} size={56} userId={userId} />
      {profile ? (
        <ZorviTypography align="center" numberOfLines={1} variant="body2-regular">
          {profile.firstName || profile.fullName}
        </ZorviTypography>
      ) : (
        <SkeletonText width={48} />
      )}
    </View>
  )
}

/** Waits for the members area. */
export const UserProfileModal: (props: {
  contextCommunityId?: string
  interactive?: boolean
  onDismiss: () => void
  userId: string
  visible: boolean
}) => ReactNode = () => null

const styles = StyleSheet.create({
  row: {...ViewStyles.Row, gap: StyleConstants.SPACING / 2},
  strip: {gap: StyleConstants.SPACING, paddingHorizontal: StyleConstants.SPACING},
  stripLabel: {paddingBottom: 8, paddingHorizontal: StyleConstants.SPACING},
  texts: {flex: 1},
  tile: {alignItems: 'center', gap: 4, width: 56},
})
