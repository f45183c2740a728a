import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import type {IcebreakerSpec} from '@/model/groups/communityRecords'
import {
  type IcebreakersRootState,
  selectOneMemberOneIcebreakerResponse,
} from '@/model/members/icebreakerSelectors'
import {NewPalette} from '@/ui/look/palette'
import {ZorviHyperlink} from '@/ui/text/ZorviHyperlink'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {AddResponseLink} from './AddResponseLink'

type MemberFieldProps = {fieldSpec: IcebreakerSpec; memberId: string; onEditProfile: () => void}

/** A question of the group with the member's answer; those of others show only when answered. */
export function MemberField({fieldSpec, memberId, onEditProfile}: MemberFieldProps) {
  const {communityId = '', fieldId = '', prompt} = fieldSpec
  const isOneself = useSelector(selectActiveUserId) === memberId
  const answer = useSelector((state: IcebreakersRootState) =>
    selectOneMemberOneIcebreakerResponse(state, communityId, memberId, fieldId),
  )
  if (!answer && !isOneself) return null
  return (
    <View style={styles.field}>
      <ZorviTypography color={NewPalette.grey[950]} variant="body2-medium">
        {prompt}
      </ZorviTypography>
      {answer ? (
        <ZorviHyperlink>
          <ZorviTypography>{answer}</ZorviTypography>
        </ZorviHyperlink>
      ) : (
        <AddResponseLink onPress={onEditProfile} />
      )}
    </View>
  )
}

const styles = StyleSheet.create({field: {gap: 4}})
