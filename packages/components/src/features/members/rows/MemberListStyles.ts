import {StyleSheet} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'

/** The avatar size in member lists. */
export const AVATAR_SIZE = 60

/** Shared layout of the rows in member lists. */
export const MemberListStyles = StyleSheet.create({
  container: {minHeight: AVATAR_SIZE, paddingHorizontal: StyleConstants.SPACING, width: '100%'},
  memberContainer: {...ViewStyles.Row, flexGrow: 1, gap: StyleConstants.SPACING, marginRight: 20},
  memberText: {
    ...TextStyles.body2,
    color: NewPalette.grey[500],
    flexShrink: 1,
    lineHeight: 18,
    minHeight: 18,
    overflow: 'hidden',
  },
  textContainer: {flex: 1, flexShrink: 1, overflow: 'hidden'},
})
