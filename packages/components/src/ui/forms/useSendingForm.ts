import {useNavigation} from '@react-navigation/native'
import {useState} from 'react'
import {useAfterNextRender} from '@/model/navigation/useAfterNextRender'

/** For a screen that creates something, then navigates to it. */
export const useSendingForm = () => {
  const afterNextRender = useAfterNextRender()
  const screen = useNavigation()
  const [state, setState] = useState<'idle' | 'refused' | 'sending'>('idle')

  /**
   * Runs `work`, then calls the function that it resolves to, unless the user has left the screen. Rejects if
   * `work` does.
   */
  const send = async (work: () => Promise<() => void>) => {
    setState('sending')
    try {
      const openNext = await work()
      setState('idle')
      afterNextRender(() => {
        if (screen.isFocused()) openNext()
      })
    } catch (error) {
      setState('refused')
      throw error
    }
  }
  return {
    /** Props for `LeaveGuard`: input that couldn't be sent is lost when the user leaves. */
    guard: {hasUnsavedChanges: state === 'refused', isSaving: state === 'sending'},
    isSending: state === 'sending',
    send,
  }
}
