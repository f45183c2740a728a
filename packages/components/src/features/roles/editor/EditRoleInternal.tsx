import {NavigationContext} from '@react-navigation/native'
import {useQueryClient} from '@tanstack/react-query'
import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {useContext, useEffect, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {ManageMembers} from '@/features/members/picker/ManageMembers'
import {randomUuid} from '@/model/device/randomUuid'
import {refusalKey} from '@/model/data/calls/refusals'
import {
  CommunityStateQueryKey,
  fetchLatestCommunityState,
  useCommunityStateQuery,
} from '@/model/groups/useCommunityStateQuery'
import {useSurroundingGroupId} from '@/model/groups/useSurroundingGroupId'
import {useCreateRoleMutation, useUpdateRoleMutation} from '@/model/roles/roleMutations'
import {invalidateRoleAssignmentsQuery, RoleDetailsQueryKey} from '@/model/roles/roleQueries'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {KeyboardStickyView} from '@/ui/keyboard/KeyboardStickyView'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useIfStillOpen} from '@/ui/overlays/layers/sendingOverlay'
import {useFullScreenToast} from '@/ui/overlays/useFullScreenToast'
import {TestId} from '@/ui/testIds/TestId'
import {RoleFields} from './RoleFields'
import {validateRoleForm, toRoleForm, type RoleForm} from './roleForm'
import {RoleIconPicker} from './RoleIconPicker'
import {useRoleHolderChanges} from './useRoleHolderChanges'

type EditRoleInternalProps = {onClose: () => void; roleId: string}

const newRole = toRoleForm()

export function EditRoleInternal({onClose, roleId}: EditRoleInternalProps) {
  const {t} = useTranslation()
  const showToast = useFullScreenToast()
  const communityId = useSurroundingGroupId()
  const {isGone, role} = useRole(communityId, roleId)
  const holders = useRoleHolderChanges(communityId, roleId)
  const saveRole = useSaveRole(communityId, roleId)
  const [isPickingIcon, openIconPicker, closeIconPicker] = useZorviDialogState()
  const showError = (text: string) => showToast({Icon: CircleAlert, text})

  const form = useRecordForm<RoleForm>({
    isGone,
    onSaveError: error => showError(t(refusalKey(error) ?? 'shared:genericError')),
    readLatest: async () => {
      const {communityRoles = []} = roleId ? await fetchLatestCommunityState(communityId) : {}
      const latestRole = communityRoles.find(({id}) => id === roleId)
      return latestRole ? toRoleForm(latestRole) : newRole
    },
    record: roleId ? role && toRoleForm(role) : newRole,
    save: async (_, fields, asRead) => {
      await saveRole({asRead, fields, holders: holders.changes})
      holders.markSaved()
    },
  })
  const closeIfOpen = useIfStillOpen(onClose)
  // Roles opened from a sheet or dialog have no screen to guard.
  const screen = useContext(NavigationContext)
  if (!form.values) return <Spinner size="large" style={styles.waiting} />

  const {values} = form
  const submit = async () => {
    Keyboard.dismiss()
    const errorKey = validateRoleForm(values)
    if (errorKey) showError(t(errorKey))
    else if (await form.submit()) closeIfOpen()
  }
  return (
    <View style={styles.editor}>
      {screen && (
        <LeaveGuard
          {...form.guard}
          hasUnsavedChanges={form.guard.hasUnsavedChanges || holders.changes !== undefined}
        />
      )}
      <ManageMembers
        headerContent={
          <RoleFields
            isAdminRole={role?.roleType === 'admin'}
            onIconPress={openIconPicker}
            setValue={form.setValue}
            values={values}
          />
        }
        description={holders.hasFailed ? t('shared:genericErrorShort') : undefined}
        expanded
        memberType="roleMember"
        members={holders.holders}
        showAddMemberInput={holders.isLoaded}
      />
      <RoleIconPicker
        onChange={icon => form.setValue('icon', icon)}
        onDismiss={closeIconPicker}
        visible={isPickingIcon}
      />
      <KeyboardStickyView>
        <NewZorviButton
          busy={form.isSaving}
          label={t(roleId ? 'shared:save' : 'roles:createRole')}
          onPress={submit}
          size="large"
          testID={TestId.MemberRoles_Save}
        />
      </KeyboardStickyView>
    </View>
  )
}

/** The cached role, refetched when the form opens: another admin may have changed it. */
const useRole = (communityId: string, roleId: string) => {
  const {data, refetch} = useCommunityStateQuery({communityId})
  useEffect(() => {
    if (roleId) void refetch()
  }, [refetch, roleId])
  const role = data?.communityRoles?.find(({id}) => id === roleId)
  return {isGone: roleId !== '' && data !== undefined && !role, role}
}

const toRoleFields = ({hasDiscount, percentage, ...fields}: RoleForm) => ({
  ...fields,
  eventDiscount: hasDiscount ? percentage / 100 : 0,
})

const useSaveRole = (communityId: string, roleId: string) => {
  const queryClient = useQueryClient()
  const {mutateAsync: create} = useCreateRoleMutation(communityId)
  const {mutateAsync: update} = useUpdateRoleMutation(communityId)
  // Stays the same for the form's lifetime: retries after a lost response don't create a second role.
  const [requestId] = useState(randomUuid)
  /** Refetches after the back end's database triggers have run. */
  const refetchSoon = () =>
    setTimeout(() => {
      invalidateRoleAssignmentsQuery(queryClient, communityId)
      void queryClient.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)})
      void queryClient.invalidateQueries({queryKey: RoleDetailsQueryKey(communityId, roleId)})
    }, 5000)

  return async ({
    asRead,
    fields,
    holders,
  }: {
    asRead: RoleForm
    fields: RoleForm
    holders: {asRead: string[]; userIds: string[]} | undefined
  }) => {
    const {userIds = []} = holders ?? {}
    const role = {...toRoleFields(fields), type: 'role'} as const
    if (roleId) {
      await update({
        ...role,
        asRead: {...toRoleFields(asRead), userIds: holders?.asRead},
        roleId,
        ...(holders && {userIds}),
      })
    } else await create({...role, communityId, requestId, userIds})
    refetchSoon()
  }
}

const styles = StyleSheet.create({editor: {flex: 1}, waiting: {flex: 1}})
