import Plus from 'lucide-react-native/icons/plus'
import {useContext, useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {RolePickerBottomSheet} from '@/features/roles/picker/RolePickerBottomSheet'
import {useRemoveDeletedRoles} from '@/features/roles/picker/useRemoveDeletedRoles'
import {RolePill} from '@/features/roles/pills/RolePill'
import {useVisibleRoles} from '@/features/roles/useVisibleRoles'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import type {CheckedRoles} from '@/model/roles/roleChoice'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {AnimatedRows} from '@/ui/lists/AnimatedRows'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'

type EditEventInvitedRolesProps = {
  onSelectedRolesSave: (roleIds: readonly string[]) => void
  selectedRoles: readonly string[]
}

/** Selects the roles that can see a private event. */
export function EditEventInvitedRoles(props: EditEventInvitedRolesProps) {
  const {onSelectedRolesSave, selectedRoles} = props
  const {communityId} = useContext(CommunityContext)
  const logger = useLoggingService()
  const roles = useCommunityStateQuery({communityId}).data?.communityRoles
  // Hidden roles in the selection, added by another user, are kept.
  const visibleRoles = useVisibleRoles(communityId)
  useRemoveDeletedRoles(communityId, selectedRoles, onSelectedRolesSave)
  const {t} = useTranslation()
  /** The selection in the open sheet. Null while it is closed: dismissing it discards the changes. */
  const [checked, setChecked] = useState<CheckedRoles | null>(null)
  useEffect(() => logger.logEvent(AnalyticsEvent.Events_Edit_RoleSectionOpened), [logger])

  const open = () => {
    logger.logEvent(AnalyticsEvent.Events_Edit_AddRolePressed)
    logger.logEvent(AnalyticsEvent.Events_Edit_RoleDialogOpened)
    setChecked(Object.fromEntries(selectedRoles.map(id => [id, true])))
  }
  const save = () => {
    const roleIds = Object.keys(checked ?? {}).filter(id => checked?.[id])
    logger.logEvent(AnalyticsEvent.Events_Edit_RolesSaved, {
      filteredSelection: Object.fromEntries(roleIds.map(id => [id, true])),
      selectedRoles: checked,
    })
    setChecked(null)
    onSelectedRolesSave(roleIds)
  }
  const remove = (roleId: string) => {
    logger.logEvent(AnalyticsEvent.Events_Edit_RoleRemoved, {roleId})
    onSelectedRolesSave(selectedRoles.filter(id => id !== roleId))
  }
  return (
    <View style={styles.block}>
      {selectedRoles.length > 0 && (
        <View style={styles.pills}>
          <AnimatedRows
            keyOf={({id}) => id}
            rows={visibleRoles.filter(({id}) => selectedRoles.includes(id))}
          >
            {role => (
              <RolePill
                context="privateEventRoleSelector"
                onRemove={() => remove(role.id)}
                role={role}
                variant="dark"
              />
            )}
          </AnimatedRows>
        </View>
      )}
      <NewZorviButton
        IconLeft={Plus}
        label={t('roles:selectRole')}
        mode="outlined"
        onPress={open}
        size="medium"
        testID={TestId.EditEvent_InviteRoleButton}
      />
      <RolePickerBottomSheet
        checkedIndices={checked ?? {}}
        data={visibleRoles}
        onChange={setChecked}
        onDismiss={() => setChecked(null)}
        onSave={save}
        ready={roles !== undefined}
        title={t('roles:title')}
        visible={checked !== null}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  block: {
    borderLeftColor: NewPalette.grey[200],
    borderLeftWidth: 1,
    gap: 12,
    paddingLeft: StyleConstants.SPACING,
  },
  pills: {flexDirection: 'row', flexWrap: 'wrap', rowGap: 8},
})
