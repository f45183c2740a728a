import {type NavigationAction, usePreventRemove} from '@react-navigation/native'
import {Keyboard} from 'react-native'
import {useMarkUnsavedForm} from './unsavedForms'

const handledActions = new WeakSet<NavigationAction>()

/**
 * Keeps a screen open while a form has unsaved changes, and calls `onBlocked` when the user tries to leave. If a
 * modal contains another form, only the first one handles the attempt, so that the user is asked once.
 */
export const usePreventLeaving = (
  isGuarding: boolean,
  onBlocked: (action: NavigationAction) => void,
) => {
  useMarkUnsavedForm(isGuarding)
  usePreventRemove(isGuarding, ({data: {action}}) => {
    if (handledActions.has(action)) return
    handledActions.add(action)
    Keyboard.dismiss()
    onBlocked(action)
  })
}
