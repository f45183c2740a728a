import {type NavigationAction, useNavigation, usePreventRemove} from '@react-navigation/native'
import {useEffect, useEffectEvent, useState} from 'react'
import {Keyboard} from 'react-native'
import {useReopenFormGroup} from '@/model/groups/useReopenFormGroup'
import {useMarkUnsavedForm} from '@/ui/forms/unsavedForms'
import {useRestoreUrl} from '@/ui/forms/useRestoreUrl'

type HeldBack = {action: NavigationAction; prepare?: () => void}

const goBack: HeldBack = {action: {type: 'GO_BACK'}}

/**
 * Holds back whoever leaves the screen with unsaved changes, until they say what becomes of these, and
 * whoever leaves while they are being saved, until that is done.
 */
export const useLeaveQuestion = ({
  hasUnsavedChanges,
  isSaving,
}: {
  hasUnsavedChanges: boolean
  isSaving: boolean
}) => {
  const keepGroup = useReopenFormGroup()
  const navigation = useNavigation()
  const restoreUrl = useRestoreUrl()
  /** What the person was about to do. */
  const [heldBack, setHeldBack] = useState(goBack)
  const [isAsking, setIsAsking] = useState(false)
  const [isWaiting, setIsWaiting] = useState(false)
  if (isWaiting && !isSaving) setIsWaiting(false)
  /** Milliseconds until the screen goes by itself; null while it stays. */
  const [delay, setDelay] = useState<number | null>(null)

  const isGuarding = (hasUnsavedChanges || isSaving) && delay === null
  useMarkUnsavedForm(isGuarding)
  usePreventRemove(isGuarding, ({data}) => {
    Keyboard.dismiss()
    setHeldBack({action: data.action, prepare: keepGroup()})
    if (isSaving) setIsWaiting(true)
    else setIsAsking(true)
  })

  // A link has opened another screen meanwhile, which the question would cover.
  useEffect(
    () =>
      navigation.addListener('blur', () => {
        setIsAsking(false)
        setIsWaiting(false)
      }),
    [navigation],
  )

  const go = useEffectEvent(() => {
    // Somebody quicker than the celebration is on another screen by now.
    if (navigation.isFocused()) {
      heldBack.prepare?.()
      navigation.dispatch(heldBack.action)
    }
    setDelay(null)
  })
  useEffect(() => {
    if (delay === null) return undefined
    const timer = setTimeout(() => go(), delay)
    return () => clearTimeout(timer)
  }, [delay])

  const dismiss = () => {
    setIsAsking(false)
    restoreUrl()
  }
  return {
    dismiss,
    isAsking,
    leave: (after = 0) => setDelay(after),
    /** Given while somebody waits for the save, to leave after it. */
    waitingWay: isWaiting ? heldBack : null,
  }
}
