import {useState} from 'react'
import {useAfterNextRender} from '@/model/navigation/useAfterNextRender'
import {useContinueWhenFocused} from '@/model/navigation/useContinueWhenFocused'

/** For a screen that creates something, then navigates to it. */
export const useSendingForm = () => {
  const afterNextRender = useAfterNextRender()
  const continueWhenFocused = useContinueWhenFocused()
  const [state, setState] = useState<'idle' | 'refused' | 'sending'>('idle')

  /**
   * Runs `work`, then calls the function that it resolves to. If another screen covers the form, this happens
   * on return: sending the form again would change what it has created. Rejects if `work` does.
   */
  const send = async (work: () => Promise<() => void>) => {
    setState('sending')
    try {
      const openNext = await work()
      setState('idle')
      afterNextRender(() => continueWhenFocused(openNext))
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
