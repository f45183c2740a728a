import type {ComponentProps} from 'react'
import {useReopenFormGroup} from '@/model/groups/useReopenFormGroup'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'

/**
 * Asks for confirmation before the user leaves a group's form with unsaved changes. If a link has already
 * opened another group, returns to the form's group while asking.
 */
export const GroupFormGuard = (props: Omit<ComponentProps<typeof LeaveGuard>, 'onBlocked'>) => (
  <LeaveGuard {...props} onBlocked={useReopenFormGroup()} />
)
