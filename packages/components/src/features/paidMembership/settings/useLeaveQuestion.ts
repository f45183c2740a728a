import {type NavigationAction, useNavigation, usePreventRemove} from '@react-navigation/native'
import {useEffect, useEffectEvent, useState} from 'react'
import {Keyboard} from 'react-native'
import {useUnsavedFormMark} from '../../../ui/forms/unsavedForms'

const goBack: NavigationAction = {type: 'GO_BACK'}

/** Holds back whoever leaves the screen with unsaved changes, until they say what becomes of these. */
export const useLeaveQuestion = (hasChanges: boolean) => {
  const navigation = useNavigation()
  /** What the person was about to do. */
  const [heldBack, setHeldBack] = useState<NavigationAction>(goBack)
  const [isAsking, setIsAsking] = useState(false)
  /** Milliseconds until the screen goes by itself; null while it stays. */
  const [delay, setDelay] = useState<number | null>(null)

  const isArmed = hasChanges && delay === null
  useUnsavedFormMark(isArmed)
  usePreventRemove(isArmed, ({data}) => {
    Keyboard.dismiss()
    setHeldBack(data.action)
    setIsAsking(true)
  })

  const go = useEffectEvent(() => {
    // Somebody quicker than the celebration is on another screen by now.
    if (navigation.isFocused()) navigation.dispatch(heldBack)
    setDelay(null)
  })
  useEffect(() => {
    if (delay === null) return undefined
    const timer = setTimeout(() => go(), delay)
    return () => clearTimeout(timer)
  }, [delay])

  return {dismiss: () => setIsAsking(false), isAsking, leave: (after = 0) => setDelay(after)}
}
