import {type NavigationAction, useNavigation, usePreventRemove} from '@react-navigation/native'
import {useState} from 'react'
import {Keyboard} from 'react-native'
import {NewPalette} from '../look/palette'
import {ZorviDialog} from '../overlays/ZorviDialog'
import {useUnsavedFormMark} from './unsavedForms'

/**
 * Asks before a screen with unsaved changes is left, by whichever way, and keeps a group's gates from
 * taking it away meanwhile. Stands inside the screen that it guards.
 */
export function LeaveGuard({isArmed}: {isArmed: boolean}) {
  const navigation = useNavigation()
  const [heldBack, setHeldBack] = useState<NavigationAction>()

  useUnsavedFormMark(isArmed)

  usePreventRemove(isArmed, ({data}) => {
    Keyboard.dismiss()
    setHeldBack(data.action)
  })

  return (
    <ZorviDialog
      actions={[
        {label: "Don't leave"},
        {
          color: NewPalette.error.base,
          label: 'Discard',
          onPress: () => heldBack && navigation.dispatch(heldBack),
        },
      ]}
      body="You have unsaved changes. Are you sure to discard them and leave the screen?"
      onDismiss={() => setHeldBack(undefined)}
      title="Discard changes?"
      visible={heldBack !== undefined}
    />
  )
}
