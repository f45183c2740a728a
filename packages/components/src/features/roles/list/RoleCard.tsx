import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {StyleSheet, View} from 'react-native'
import {RoleInfo} from '@/features/members/memberModals'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NamedIcon} from '@/ui/icons/NamedIcon'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import type {ReorderItemProps} from '@/ui/reorder/ReorderItem'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {PrivateBadge} from '../pills/PrivateBadge'

type RoleCardProps = ReorderItemProps & {
  /** Undefined while loading. */
  memberCount: number | undefined
  /**
   * Called when the role's details open. They fetch the current members, so the count is refreshed
   * to match.
   */
  onOpen: () => void
  role: RoleRecord
}

/** Opens the role's details when pressed, or swaps it with the selected role while reordering. */
export function RoleCard({
  isSelected,
  memberCount,
  onLongPress,
  onOpen,
  onPress,
  role,
}: RoleCardProps) {
  const [isInfoVisible, showInfo, hideInfo] = useZorviDialogState()
  const openInfo = () => {
    showInfo()
    onOpen()
  }
  const {description, icon, id, name = '', secret} = role
  return (
    <>
      <FadingPressable
        onLongPress={onLongPress}
        onPress={onPress ?? openInfo}
        role="button"
        style={[styles.card, isSelected && styles.selected]}
        testID={`role-card-${id}`}
      >
        <View style={styles.texts}>
          <View style={styles.title}>
            <NamedIcon name={icon} size={16} />
            <View style={styles.nameAndCount}>
              <ZorviTypography numberOfLines={1} style={styles.name} variant="body1-medium">
                {name}
              </ZorviTypography>
              {memberCount !== undefined && (
                <ZorviTypography style={styles.count} variant="body1-medium">
                  {`\u00a0·\u00a0${memberCount}`}
                </ZorviTypography>
              )}
            </View>
            <PrivateBadge visible={secret} />
          </View>
          {description ? (
            <ZorviTypography color={NewPalette.grey[950]} numberOfLines={1} variant="body2-regular">
              {description}
            </ZorviTypography>
          ) : null}
        </View>
        <ChevronRight color={NewPalette.grey[500]} size={24} />
      </FadingPressable>
      <RoleInfo context="memberRoles" onDismiss={hideInfo} role={role} visible={isInfoVisible} />
    </>
  )
}

const styles = StyleSheet.create({
  card: {
    ...ViewStyles.Row,
    // As wide as the border of a selected card, to avoid a layout shift.
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 2,
    gap: 8,
    padding: StyleConstants.SPACING,
  },
  // react-native-web shrinks texts in a row by default.
  count: {flexShrink: 0},
  name: {flexShrink: 1},
  nameAndCount: {flexDirection: 'row', flexShrink: 1},
  selected: {borderColor: NewPalette.secondary.base},
  texts: {flex: 1, gap: 4},
  title: {...ViewStyles.Row, gap: 8},
})
