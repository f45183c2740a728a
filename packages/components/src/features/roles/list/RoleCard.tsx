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
  /** Undefined as long as nobody knows. */
  memberCount: number | undefined
  /** What opens asks the back end who has the role; the count must not say otherwise. */
  onOpen: () => void
  role: RoleRecord
}

/** A press tells more about the role, or swaps it with the one that is picked. */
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
    // As wide as that of a picked card, so that nothing moves.
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 2,
    gap: 8,
    padding: StyleConstants.SPACING,
  },
  // In a browser, texts give way to one another.
  count: {flexShrink: 0},
  name: {flexShrink: 1},
  nameAndCount: {flexDirection: 'row', flexShrink: 1},
  selected: {borderColor: NewPalette.secondary.base},
  texts: {flex: 1, gap: 4},
  title: {...ViewStyles.Row, gap: 8},
})
