import Plus from 'lucide-react-native/icons/plus'
import {useEffect, useEffectEvent} from 'react'
import {StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  checkedIds,
  type CheckedRoles,
  isRoleLocked,
  type RolePickerMode,
  toggleRole,
} from '@/model/roles/roleChoice'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewZorviCheckbox} from '@/ui/choices/NewZorviCheckbox'
import {NamedIcon} from '@/ui/icons/NamedIcon'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {ZorviContextualMenuFlatList} from '@/ui/overlays/menus/ZorviContextualMenuFlatList'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {EditRoleModal} from '../editor/EditRoleModal'

type RolePickerBottomSheetProps = {
  /** The selected roles, by role id. */
  checkedIndices: CheckedRoles
  data: readonly RoleRecord[]
  mode?: RolePickerMode
  onChange: (checked: CheckedRoles) => void
  onDismiss: () => void
  onSave: () => void
  /** False while the roles load: saving would clear the selection. */
  ready?: boolean
  title: string
  visible: boolean
}

/** The bottom sheet for selecting roles, shared by all forms. */
export function RolePickerBottomSheet({
  checkedIndices,
  data,
  mode = 'normal',
  onChange,
  onDismiss,
  onSave,
  ready = true,
  title,
  visible,
}: RolePickerBottomSheetProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const [isCreating, startCreating, stopCreating] = useZorviDialogState()

  const logOpening = useEffectEvent(() =>
    logger.logEvent(AnalyticsEvent.RolePicker_Open, {mode, title}),
  )
  useEffect(() => {
    if (visible) logOpening()
  }, [visible])

  const create = () => {
    logger.logEvent(AnalyticsEvent.RolePicker_Create, {mode, title})
    startCreating()
  }
  const save = () => {
    const roleIds = checkedIds(checkedIndices)
    logger.logEvent(AnalyticsEvent.RolePicker_Save, {mode, roleIds, title})
    onSave()
  }

  const isForPermissions = mode === 'permissions'
  return (
    <>
      <ZorviContextualMenu accessibilityLabel={title} onDismiss={onDismiss} visible={visible}>
        <View style={styles.sheet}>
          <ZorviContextualMenuFlatList
            ListFooterComponent={<Spacer size={32} />}
            ListHeaderComponent={
              <View style={styles.header}>
                <ZorviTypography role="heading" variant="title2-semibold">
                  {title}
                </ZorviTypography>
                {isForPermissions && (
                  <>
                    <RoleRow
                      icon="globe"
                      id="all"
                      isChecked={checkedIds(checkedIndices).length === 0}
                      name={t('members:allMembers')}
                      onPress={() => onChange({})}
                    />
                    <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
                      {t('members:orRestrictToRoles')}
                    </ZorviTypography>
                  </>
                )}
              </View>
            }
            data={data}
            extraData={checkedIndices}
            keyExtractor={({id}) => id}
            renderItem={({item: role}) => (
              <RoleRow
                icon={role.icon}
                id={role.id}
                isChecked={checkedIndices[role.id] === true}
                isLocked={isRoleLocked(role, checkedIndices, mode)}
                name={role.name}
                onPress={() =>
                  onChange(toggleRole(role, {checked: checkedIndices, mode, roles: data}))
                }
              />
            )}
            style={styles.list}
          />
          <NewZorviButton
            IconLeft={Plus}
            label={t('roles:createNewRole')}
            mode="outlined"
            onPress={create}
            size="large"
            testID={TestId.RoleSelector_NewRole}
          />
          <NewZorviButton
            busy={!ready}
            label={t('shared:save')}
            onPress={save}
            size="large"
            testID={TestId.RoleSelector_Save}
          />
        </View>
      </ZorviContextualMenu>
      <EditRoleModal onDismiss={stopCreating} visible={isCreating} />
    </>
  )
}

type RoleRowProps = {
  icon?: string
  id: string
  isChecked: boolean
  isLocked?: boolean
  name?: string
  onPress: () => void
}

const RoleRow = ({icon, id, isChecked, isLocked = false, name, onPress}: RoleRowProps) => (
  <NewZorviCheckbox
    checked={isChecked}
    disabled={isLocked}
    label={
      <View style={styles.label}>
        <NamedIcon name={icon} size={16} />
        <ZorviTypography numberOfLines={1} style={styles.name}>
          {name}
        </ZorviTypography>
      </View>
    }
    onPress={onPress}
    style={styles.row}
    testID={`role-selector-${id}`}
  />
)

const styles = StyleSheet.create({
  header: {gap: 8, paddingBottom: 8},
  label: {...ViewStyles.Row, gap: 8, paddingLeft: 4},
  list: {flexGrow: 0, maxHeight: 400},
  name: {flexShrink: 1},
  row: {marginBottom: 8},
  sheet: {gap: 8, padding: StyleConstants.SPACING},
})
