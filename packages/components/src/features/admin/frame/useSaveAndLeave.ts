import {Keyboard} from 'react-native'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'

type Form = {forgetChanges: () => void; submit: () => Promise<boolean>}

/** Saves a form that has a `LeaveGuard`, and goes back once that worked. */
export const useSaveAndLeave = ({forgetChanges, submit}: Form) => {
  const closeScreen = useCloseScreen()
  return async () => {
    Keyboard.dismiss()
    if (!(await submit())) return
    forgetChanges()
    closeScreen()
  }
}
