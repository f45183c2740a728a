import type {ComponentProps} from 'react'
import {useKeepGroup} from '@/model/groups/useKeepGroup'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'

/** Asks before unsaved changes of a group are left. */
export const GroupFormGuard = (props: Omit<ComponentProps<typeof LeaveGuard>, 'onHold'>) => (
  <LeaveGuard {...props} onHold={useKeepGroup()} />
)
