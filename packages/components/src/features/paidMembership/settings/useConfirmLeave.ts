import {useNavigation} from '@react-navigation/native'
import {useEffect, useEffectEvent, useState} from 'react'
import {usePreventLeaving} from '@/ui/forms/usePreventLeaving'
import {useRestoreUrl} from '@/ui/forms/useRestoreUrl'

type BlockedNavigation = {
  /** The form's screen was covered, or its tab wasn't open. */
  isFromElsewhere?: boolean
  leave: () => void
}

/**
 * Prevents leaving the screen with unsaved changes until the user decides whether to save them, and while
 * they are being saved.
 */
export const useConfirmLeave = ({
  hasUnsavedChanges,
  isSaving,
}: {
  hasUnsavedChanges: boolean
  isSaving: boolean
}) => {
  const navigation = useNavigation()
  const restoreUrl = useRestoreUrl()
  /** The user's last attempt to leave. */
  const [blockedNavigation, setBlockedNavigation] = useState<BlockedNavigation>({
    leave: navigation.goBack,
  })
  const [isAsking, setIsAsking] = useState(false)
  const [isWaitingForSave, setIsWaitingForSave] = useState(false)
  if (isWaitingForSave && !isSaving) setIsWaitingForSave(false)
  /** The screen closes after this delay in ms; null while it stays open. */
  const [closeDelay, setCloseDelay] = useState<number | null>(null)

  const isBlocking = (hasUnsavedChanges || isSaving) && closeDelay === null
  usePreventLeaving(isBlocking, leave => {
    const isFromElsewhere = !navigation.isFocused()
    setBlockedNavigation({isFromElsewhere, leave})
    if (isSaving) setIsWaitingForSave(true)
    else setIsAsking(true)
  })

  // If a link opens another screen, the dialogs would cover it.
  useEffect(
    () =>
      navigation.addListener('blur', () => {
        setIsAsking(false)
        setIsWaitingForSave(false)
      }),
    [navigation],
  )

  const closeScreen = useEffectEvent(() => {
    // The user may have left during the delay.
    if (navigation.isFocused() || blockedNavigation.isFromElsewhere) {
      blockedNavigation.leave()
    }
    setCloseDelay(null)
  })
  useEffect(() => {
    if (closeDelay === null) return undefined
    const timer = setTimeout(() => closeScreen(), closeDelay)
    return () => clearTimeout(timer)
  }, [closeDelay])

  const dismiss = () => {
    setIsAsking(false)
    restoreUrl()
  }
  return {
    dismiss,
    isAsking,
    /** Whether the user has tried to leave while another screen was open. */
    isFromElsewhere: blockedNavigation.isFromElsewhere,
    leave: (after = 0) => setCloseDelay(after),
    /** The attempt to leave while a save is running; null if there is none. */
    pendingLeave: isWaitingForSave ? blockedNavigation : null,
    /** Closes the question. Saving later goes back, as if the user hadn't tried to leave. */
    stay: () => {
      setBlockedNavigation({leave: navigation.goBack})
      dismiss()
    },
  }
}
