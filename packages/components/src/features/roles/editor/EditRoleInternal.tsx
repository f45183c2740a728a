import {useQueryClient} from '@tanstack/react-query'
import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {useEffect, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {ManageMembers} from '@/features/members/picker/ManageMembers'
import {randomUuid} from '@/model/device/randomUuid'
import {refusalKey} from '@/model/data/calls/refusals'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {
  CommunityStateQueryKey,
  fetchLatestCommunityState,
  useCommunityStateQuery,
} from '@/model/groups/useCommunityStateQuery'
import {useCreateRoleMutation, useUpdateRoleMutation} from '@/model/roles/roleMutations'
import {invalidateRoleAssignmentsQuery, RoleDetailsQueryKey} from '@/model/roles/roleQueries'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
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
  const communityId = useSelector(selectActiveCommunityId)
  const {isGone, role} = useRole(communityId, roleId)
  const holders = useRoleHolderChanges(communityId, roleId)
  const saveRole = useSaveRole(communityId, roleId)
  const [isPickingIcon, pickIcon, stopPickingIcon] = useZorviDialogState()
  const tell = (text: string) => showToast({Icon: CircleAlert, text})

  const form = useRecordForm<RoleForm>({
    isGone,
    onSaveError: error => tell(t(refusalKey(error) ?? 'shared:genericError')),
    readLatest: async () => {
      const {communityRoles = []} = roleId ? await fetchLatestCommunityState(communityId) : {}
      const now = communityRoles.find(({id}) => id === roleId)
      return now ? toRoleForm(now) : newRole
    },
    record: roleId ? role && toRoleForm(role) : newRole,
    save: (_, fields, asRead) => saveRole({asRead, fields, holders: holders.changes}),
  })
  const end = useIfStillOpen(onClose)
  if (!form.values) return <Spinner size="large" style={styles.waiting} />

  const {values} = form
  const submit = async () => {
    Keyboard.dismiss()
    const fault = validateRoleForm(values)
    if (fault) tell(t(fault))
    else if (await form.submit()) end()
  }
  return (
    <View style={styles.editor}>
      <ManageMembers
        headerContent={
          <RoleFields
            isAdminRole={role?.roleType === 'admin'}
            onIconPress={pickIcon}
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
        onDismiss={stopPickingIcon}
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

/** As known here, and soon as it is now: another admin may have changed it lately. */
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
  // One form makes one role, also when answers got lost and something was changed in between.
  const [requestId] = useState(randomUuid)
  /** What the back end makes of the change shows a little later. */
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
