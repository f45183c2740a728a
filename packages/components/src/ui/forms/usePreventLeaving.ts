import {type NavigationAction, useNavigation, usePreventRemove} from '@react-navigation/native'
import {Keyboard} from 'react-native'
import {postponeNavigation} from '@/model/navigation/navigateWith'
import {useMarkUnsavedForm} from './unsavedForms'

const handledActions = new WeakSet<NavigationAction>()

/**
 * Keeps a screen open while a form has unsaved changes, and calls `onBlocked` when the user tries to leave, with a
 * function that leaves after all. If a modal contains another form, only the first one handles the attempt, so that
 * the user is asked once.
 */
export const usePreventLeaving = (isGuarding: boolean, onBlocked: (leave: () => void) => void) => {
  const navigation = useNavigation()
  useMarkUnsavedForm(isGuarding)
  usePreventRemove(isGuarding, ({data: {action}}) => {
    if (handledActions.has(action)) return
    handledActions.add(action)
    Keyboard.dismiss()
    onBlocked(postponeNavigation(() => navigation.dispatch(action)))
  })
}
