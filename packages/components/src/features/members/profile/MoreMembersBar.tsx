import {StyleSheet} from 'react-native'
import {DropShadow} from '@/ui/layout/DropShadow'
import {Spacer} from '@/ui/layout/Spacer'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {HorizontalMembersList} from '../rows/HorizontalMembersList'

type MoreMembersBarProps = {
  bucketName: string
  communityId: string
  onHeight: (height: number) => void
  onMemberPress: (userId: string) => void
  title: string
  userIds: readonly string[]
}

/** A bar of related members, for example an event's guests, to switch the open profile. */
export function MoreMembersBar({
  bucketName,
  communityId,
  onHeight,
  onMemberPress,
  title,
  userIds,
}: MoreMembersBarProps) {
  if (title === '' || userIds.length <= 1) return null
  return (
    <StickyBottomView onLayout={({nativeEvent}) => onHeight(nativeEvent.layout.height)}>
      <DropShadow invert visible />
      <ZorviTypography role="heading" style={styles.title} variant="title2-semibold">
        {title}
      </ZorviTypography>
      <HorizontalMembersList
        bucketName={bucketName}
        communityId={communityId}
        disableNavigation
        fetchUserProfile
        loggingContext="userProfile"
        onMemberPress={onMemberPress}
        userIds={userIds}
      />
      <Spacer size={8} />
    </StickyBottomView>
  )
}

const styles = StyleSheet.create({
  title: {
    paddingBottom: 8,
    paddingHorizontal: StyleConstants.SPACING,
    paddingTop: StyleConstants.SPACING,
  },
})
