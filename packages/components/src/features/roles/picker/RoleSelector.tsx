import {useState} from 'react'
import {type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle} from 'react-native'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import {type CheckedRoles, isAdminRole, type RolePickerMode} from '@/model/roles/roleChoice'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {invalidFieldProps} from '@/ui/inputs/invalidFieldProps'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {RolesWrappingList} from '../pills/RolesWrappingList'
import {useVisibleRoles} from '../useVisibleRoles'
import {RolePickerBottomSheet} from './RolePickerBottomSheet'
import {useRemoveDeletedRoles} from './useRemoveDeletedRoles'

type RoleSelectorProps = {
  Icon?: ButtonIcon
  /** The roles' group. Default: the one that was active when the form was opened. */
  communityId?: string
  /** The field's text; defaults to "Add role". */
  description?: string
  iconColor?: string
  /** Marks the field as missing a required value. */
  isMissing?: boolean
  mode?: RolePickerMode
  onChange: (roleIds: string[]) => void
  style?: StyleProp<ViewStyle>
  testID?: string
  textStyle?: StyleProp<TextStyle>
  title: string
  /** The selected role ids. */
  value: readonly string[]
  /** Hides the admin role. */
  withoutAdmins?: boolean
}

const noRoles: RoleRecord[] = []

/** A form field for selecting roles of a group. */
export function RoleSelector({
  Icon,
  communityId: givenId,
  description,
  iconColor = NewPalette.grey[500],
  isMissing = false,
  mode = 'normal',
  onChange,
  style,
  testID,
  textStyle,
  title,
  value,
  withoutAdmins = false,
}: RoleSelectorProps) {
  const {t} = useTranslation()
  const initialId = useInitialGroupId()
  const communityId = givenId ?? initialId
  const {data: state} = useCommunityStateQuery({communityId})
  const roles = state?.communityRoles ?? noRoles
  const visibleRoles = useVisibleRoles(communityId).filter(
    role => !withoutAdmins || !isAdminRole(role),
  )
  useRemoveDeletedRoles(communityId, value, onChange)
  /** The sheet's selection; null while it is closed. Closing without saving discards it. */
  const [checked, setChecked] = useState<CheckedRoles | null>(null)

  const save = () => {
    setChecked(null)
    // Only admins receive secret roles. For others, those that an admin has selected stay selected.
    const hiddenIds = state?.rolePermissions?.admin
      ? []
      : value.filter(roleId => !roles.some(({id}) => id === roleId))
    onChange([...hiddenIds, ...roles.filter(({id}) => checked?.[id]).map(({id}) => id)])
  }
  return (
    <View>
      <FadingPressable
        accessibilityLabel={`${title}, ${description ?? t('roles:addRole')}`}
        onPress={() => setChecked(Object.fromEntries(value.map(id => [id, true])))}
        role="button"
        style={[styles.field, style, isMissing && styles.missing]}
        testID={testID}
        {...invalidFieldProps(isMissing)}
      >
        {Icon && <Icon color={isMissing ? NewPalette.error.base : iconColor} size={16} />}
        <ZorviTypography
          color={isMissing ? NewPalette.error.base : NewPalette.grey[950]}
          style={[styles.text, textStyle]}
        >
          {description ?? t('roles:addRole')}
        </ZorviTypography>
      </FadingPressable>
      <SelectedRoles roles={visibleRoles.filter(({id}) => value.includes(id))} />
      {/* New roles are created in the surrounding group. */}
      <CommunityContextProvider communityId={communityId}>
        <RolePickerBottomSheet
          checkedIndices={checked ?? {}}
          data={visibleRoles}
          mode={mode}
          onChange={setChecked}
          onDismiss={() => setChecked(null)}
          onSave={save}
          ready={state?.communityRoles !== undefined}
          title={title}
          visible={checked !== null}
        />
      </CommunityContextProvider>
    </View>
  )
}

function SelectedRoles({roles}: {roles: RoleRecord[]}) {
  if (roles.length === 0) return null
  return (
    <View style={styles.selected}>
      <View style={styles.rule} />
      <View style={styles.pills}>
        <RolesWrappingList context="roleSelector" data={roles} />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  selected: {flexDirection: 'row', gap: StyleConstants.SPACING, marginTop: 8},
  field: {
    ...ViewStyles.Row,
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: 8,
    minHeight: 48,
    paddingHorizontal: StyleConstants.SPACING,
  },
  missing: {borderColor: NewPalette.error.base},
  pills: {flex: 1},
  rule: {backgroundColor: NewPalette.grey[200], width: 1},
  text: {flex: 1},
})
