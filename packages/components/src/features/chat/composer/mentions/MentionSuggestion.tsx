import {StyleSheet} from 'react-native'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {Avatar} from '@/ui/people/Avatar'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type SuggestionProps = {
  fullName: string
  onPress: (userId: string, fullName: string) => void
  selected: boolean
  underLine: boolean
  userId: string
}

export function MentionSuggestion({
  fullName,
  onPress,
  selected,
  underLine,
  userId,
}: SuggestionProps) {
  return (
    <FadingPressable
      onPress={() => onPress(userId, fullName)}
      role="menuitem"
      style={[styles.row, selected ? styles.selected : underLine && styles.underLine]}
    >
      <Avatar size={30} userId={userId} />
      <ZorviTypography numberOfLines={1} style={styles.name} variant="body1-regular">
        {fullName}
      </ZorviTypography>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  name: {flex: 1},
  row: {
    ...ViewStyles.Row,
    borderBottomColor: 'transparent',
    borderBottomWidth: 1,
    gap: 10,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  selected: {backgroundColor: NewPalette.secondary.lightest},
  underLine: {borderBottomColor: NewPalette.grey[200]},
})
