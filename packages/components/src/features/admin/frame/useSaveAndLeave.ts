import {Keyboard} from 'react-native'
import {useZorviNavigation} from '../../navigation/useZorviNavigation'

type Form = {forgetChanges: () => void; submit: () => Promise<boolean>}

/** Saves a form that has a `LeaveGuard`, and goes back once that worked. */
export const useSaveAndLeave = ({forgetChanges, submit}: Form) => {
  const navigation = useZorviNavigation()
  return async () => {
    Keyboard.dismiss()
    if (!(await submit())) return
    forgetChanges()
    // Once nothing asks about unsaved changes any more.
    setTimeout(navigation.goBack, 0)
  }
}
