import {StyleSheet} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'

export const AVATAR_SIZE = 48

/** Shared by the rows of people to invite. */
export const InviteStyles = StyleSheet.create({
  container: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  inviteButton: {paddingHorizontal: StyleConstants.SPACING},
  name: {flex: 1, flexShrink: 1},
  row: {...ViewStyles.Row, gap: StyleConstants.SPACING, width: '100%'},
})
