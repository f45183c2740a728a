import {useFormState} from 'react-hook-form'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {profileLeaveTexts} from '../leaveTexts'
import type {PrivateInfoFormState} from './PrivateInfoFormProvider'

type AnswersGuardProps = {formState: PrivateInfoFormState; isSaved: boolean; isSaving: boolean}

/** Asks before the user leaves the private info form with unsaved answers. */
export function AnswersGuard({formState, isSaved, isSaving}: AnswersGuardProps) {
  // The compiler would keep an old result, because react-hook-form changes `dirtyFields` in place.
  'use no memo'
  // Unlike a comparison with the first values, this ignores answers that were changed on another device.
  const {dirtyFields} = useFormState({control: formState.control})
  return (
    <LeaveGuard
      hasUnsavedChanges={Object.keys(dirtyFields).length > 0 && !isSaved}
      isSaving={isSaving}
      texts={profileLeaveTexts}
    />
  )
}
