import X from 'lucide-react-native/icons/x'
import {memo} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {
  type CommunitiesRootState,
  selectCommunityMembersForCommunityId,
} from '@/model/groups/communitiesSelectors'
import {useSurroundingGroupId} from '@/model/groups/useSurroundingGroupId'
import {useTranslation} from '@/translations/useTranslation'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {NewPalette} from '@/ui/look/palette'
import {TextStyles} from '@/ui/look/textStyles'
import {MemberListItemCompact} from '../rows/MemberListItemCompact'

type MemberListRenderedItemProps = {
  activeUserId: string
  onPress: (userId: string) => void
  onRemove: (userId: string) => void
  showRemoveIcon?: boolean
  userId: string
}

/** A member in the list, with a button to remove anybody but the user themselves. */
export const MemberListRenderedItem = memo(function MemberListRenderedItem({
  activeUserId,
  onPress,
  onRemove,
  showRemoveIcon = true,
  userId,
}: MemberListRenderedItemProps) {
  const {t} = useTranslation()
  const communityId = useSurroundingGroupId()
  // Reads the member record, which a listener updates; the cached user profile may hold an old name.
  const member = useSelector(
    (state: CommunitiesRootState) =>
      selectCommunityMembersForCommunityId(state, communityId)[userId],
  )
  return (
    <View style={styles.row}>
      <MemberListItemCompact
        fullName={member?.fullName}
        onPress={() => onPress(userId)}
        photoUrl={member?.profilePhotoUrl}
        action={
          showRemoveIcon &&
          userId !== activeUserId && (
            <SimpleIconButton
              Icon={X}
              accessibilityLabel={`${t('shared:delete')} ${member?.fullName ?? ''}`}
              color={NewPalette.grey[990]}
              onPress={() => onRemove(userId)}
              size={16}
            />
          )
        }
        textStyle={TextStyles[500]}
        userId={userId}
      />
    </View>
  )
})

const styles = StyleSheet.create({
  row: {borderLeftColor: NewPalette.grey[200], borderLeftWidth: 1, paddingLeft: 16},
})
