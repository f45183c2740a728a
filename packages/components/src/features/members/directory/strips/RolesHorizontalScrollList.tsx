import Plus from 'lucide-react-native/icons/plus'
import {Platform, ScrollView, StyleSheet} from 'react-native'
import {useSelector} from 'react-redux'
import {EditRoleModal} from '@/features/roles/editor/EditRoleModal'
import {RolePill, RollPillStyles} from '@/features/roles/pills/RolePill'
import {selectActiveUserIsAdminInActiveCommunity} from '@/model/members/memberSelectors'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type RolesHorizontalScrollListProps = {
  /** Undefined while loading. */
  data?: readonly RoleRecord[]
}

/** The group's roles in a horizontal list, where admins can add one. */
export function RolesHorizontalScrollList({data}: RolesHorizontalScrollListProps) {
  const {t} = useTranslation()
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)
  const [isCreating, startCreating, stopCreating] = useZorviDialogState()
  return (
    <>
      <ScrollView
        contentContainerStyle={styles.pills}
        horizontal
        showsHorizontalScrollIndicator={Platform.OS === 'web'}
      >
        {data?.map(role => (
          <RolePill context="membersTab" key={role.id} role={role} />
        ))}
        {isAdmin && data && (
          <FadingPressable
            onPress={startCreating}
            role="button"
            style={[RollPillStyles.roleCard, styles.add]}
            testID={TestId.MemberRoles_Add}
          >
            <Plus color={NewPalette.secondary.base} size={12} />
            <ZorviTypography color={NewPalette.secondary.base} variant="body2-medium">
              {t('roles:addRole')}
            </ZorviTypography>
          </FadingPressable>
        )}
      </ScrollView>
      <EditRoleModal onDismiss={stopCreating} visible={isCreating} />
    </>
  )
}

const styles = StyleSheet.create({
  add: {borderColor: NewPalette.secondary.base},
  // Reserves the height while the roles load: the content below must not move under the user's finger.
  pills: {
    gap: 2,
    minHeight: RollPillStyles.roleCard.minHeight,
    paddingLeft: StyleConstants.SPACING,
  },
})
