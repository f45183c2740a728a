import {Keyboard} from 'react-native'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'

/** Saves a form that has a `LeaveGuard`, and closes the screen if that succeeds. */
export const useSaveAndLeave = ({submit}: {submit: () => Promise<boolean>}) => {
  const closeScreen = useCloseScreen()
  return async () => {
    Keyboard.dismiss()
    if (await submit()) closeScreen()
  }
}
