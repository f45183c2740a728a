import type {ComponentProps} from 'react'
import {useReopenFormGroup} from '@/model/groups/useReopenFormGroup'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'

/** Asks before unsaved changes of a group are left. */
export const GroupFormGuard = (props: Omit<ComponentProps<typeof LeaveGuard>, 'onBlocked'>) => (
  <LeaveGuard {...props} onBlocked={useReopenFormGroup()} />
)
