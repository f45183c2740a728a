/*
 * Shows one icebreaker question with a single member's answer, read from the store. When the
 * answer is missing, the owner gets a link to add it and other viewers get nothing.
 */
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

/** An icebreaker question with the member's answer. Other members' unanswered questions are hidden. */
export function MemberField({fieldSpec, memberId, onEditProfile}: MemberFieldProps) {
  // The ids are optional in the spec but the selector takes strings. ProfileIcebreakers sets
  // communityId on each spec before passing it in.
  const {communityId = '', fieldId = '', prompt} = fieldSpec
  const isSelf = useSelector(selectActiveUserId) === memberId
  const answer = useSelector((state: IcebreakersRootState) =>
    selectOneMemberOneIcebreakerResponse(state, communityId, memberId, fieldId),
  )
  // An empty string counts as unanswered, like a missing answer. For an answer of '' the owner
  // sees the prompt with the link, while another viewer doesn't even see the prompt.
  if (!answer && !isSelf) return null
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
