import {StyleSheet} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'

const {ROUNDNESS, SPACING} = StyleConstants

/** Shared by the lists of groups to discover. */
export const DiscoveryStyles = StyleSheet.create({
  headerContainer: {paddingBottom: SPACING / 2, paddingTop: SPACING / 2},
  headerText: {...TextStyles.body2, color: NewPalette.grey[500]},
  list: {padding: SPACING, paddingTop: 0},
  noResults: {
    borderColor: NewPalette.grey[200],
    borderRadius: ROUNDNESS,
    borderWidth: 1,
    padding: SPACING,
  },
  row: {paddingBottom: SPACING},
})

/** For a list that ends at the bottom edge of the screen. */
export const useDiscoveryListStyle = () => ({
  padding: SPACING,
  paddingBottom: SPACING + useSafeAreaInsets().bottom,
  paddingTop: 0,
})
