import {type ReactNode, useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {MiniBadges} from '@/features/members/badges/MiniBadges'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Avatar} from '@/ui/people/Avatar'
import {useDeletedAccountName} from '@/ui/people/useDeletedAccountName'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type BioProps = {
  /** Replaces the user's avatar. */
  ImageComponent?: ReactNode
  /** Whether the current user wrote the message. */
  isUser?: boolean
  threadType?: string
  userFullName: string
  userId: string
}

/** The author of the messages below. */
export function MessageBio({
  ImageComponent,
  isUser = false,
  threadType,
  userFullName,
  userId,
}: BioProps) {
  const {onUserPress} = useContext(ChatScreenContext)
  const deletedAccountName = useDeletedAccountName(userId)
  return (
    <View style={[styles.row, isUser && styles.own]}>
      {ImageComponent ? (
        <View style={styles.picture}>{ImageComponent}</View>
      ) : (
        <FadingPressable aria-hidden onPress={() => onUserPress(userId)} tabIndex={-1}>
          <Avatar size={30} userId={userId} />
        </FadingPressable>
      )}
      <ZorviTypography
        allowFontScaling={false}
        numberOfLines={1}
        onPress={ImageComponent ? undefined : () => onUserPress(userId)}
        style={styles.name}
        variant="body2-semibold"
      >
        {userFullName || deletedAccountName}
      </ZorviTypography>
      {ThreadTypeUtils.IsCommunityBased(threadType) && <MiniBadges size={16} userId={userId} />}
    </View>
  )
}

const styles = StyleSheet.create({
  name: {flexShrink: 1},
  own: {flexDirection: 'row-reverse'},
  picture: {borderRadius: 15, height: 30, overflow: 'hidden', width: 30},
  row: {alignItems: 'center', flexDirection: 'row', gap: 10, paddingBottom: 4},
})
