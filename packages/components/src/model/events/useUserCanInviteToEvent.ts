import {useSelector} from 'react-redux'
import type {RolePermissions} from '@/model/roles/roleRecords'
import {selectIsZorviAdmin} from '@/model/store/uiSelectors'
import type {EventRecord} from './eventRecords'

/** `rolePermissions` are the user's in the event's group. */
export const useUserCanInviteToEvent = ({
  event,
  rolePermissions,
  userId,
}: {
  event?: EventRecord | null
  rolePermissions?: RolePermissions | null
  userId: string
}) => {
  const isStaff = useSelector(selectIsZorviAdmin)
  if (!event) return false
  const mayInvite = rolePermissions?.admin === true || rolePermissions?.invitesCreate === true
  return !!event.hostUserIds?.[userId] || isStaff || mayInvite
}
