import X from 'lucide-react-native/icons/x'
import {StyleSheet} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {MemberListItemCompact} from '../rows/MemberListItemCompact'

type UserProfileChipProps = {
  fullName?: string
  onClose: () => void
  photoUrl?: string
  userId: string
}

/** A selected member; a press deselects them. */
export function UserProfileChip({fullName, onClose, photoUrl, userId}: UserProfileChipProps) {
  return (
    <MemberListItemCompact
      avatarSize={24}
      fullName={fullName}
      fullWidth={false}
      onPress={onClose}
      photoUrl={photoUrl}
      right={<X color={NewPalette.fg} size={16} />}
      style={styles.chip}
      textStyle={TextStyles.body2}
      userId={userId}
    />
  )
}

const styles = StyleSheet.create({
  chip: {
    backgroundColor: NewPalette.grey[100],
    borderColor: NewPalette.grey[100],
    borderRadius: StyleConstants.LESS_ROUNDNESS,
    borderWidth: 1,
    marginBottom: 8,
    marginRight: 4,
    maxWidth: '100%',
    padding: 8,
  },
})
