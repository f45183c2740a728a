import {type NavigationAction, useNavigation, usePreventRemove} from '@react-navigation/native'
import {useState} from 'react'
import {Keyboard} from 'react-native'
import {NewPalette} from '../look/palette'
import {ZorviDialog} from '../overlays/ZorviDialog'
import {useUnsavedFormMark} from './unsavedForms'

type LeaveTexts = {body: string; leave: string; stay: string; title: string}

export const discardTexts: LeaveTexts = {
  body: 'You have unsaved changes. Are you sure to discard them and leave the screen?',
  leave: 'Discard',
  stay: "Don't leave",
  title: 'Discard changes?',
}

/**
 * Asks before a screen with unsaved changes is left, by whichever way, and keeps a group's gates from
 * taking it away meanwhile. Stands inside the screen that it guards.
 */
export function LeaveGuard({
  isArmed,
  texts = discardTexts,
}: {
  isArmed: boolean
  texts?: LeaveTexts
}) {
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
        {label: texts.stay},
        {
          color: NewPalette.error.base,
          label: texts.leave,
          onPress: () => heldBack && navigation.dispatch(heldBack),
        },
      ]}
      body={texts.body}
      onDismiss={() => setHeldBack(undefined)}
      title={texts.title}
      visible={heldBack !== undefined}
    />
  )
}
