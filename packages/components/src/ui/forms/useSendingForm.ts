import {useNavigation} from '@react-navigation/native'
import {useState} from 'react'
import {useAfterNextRender} from '@/model/navigation/useOnceDrawn'

/** For a screen that sends something new as a whole, and leads on to it. */
export const useSendingForm = () => {
  const onceDrawn = useAfterNextRender()
  const screen = useNavigation()
  const [state, setState] = useState<'idle' | 'refused' | 'sending'>('idle')

  /** What `work` answers leads on, unless the person has left meanwhile. Fails as `work` does. */
  const send = async (work: () => Promise<() => void>) => {
    setState('sending')
    try {
      const goOn = await work()
      setState('idle')
      onceDrawn(() => {
        if (screen.isFocused()) goOn()
      })
    } catch (error) {
      setState('refused')
      throw error
    }
  }
  return {
    /** For the screen's `LeaveGuard`: what was refused is lost when the screen is left. */
    guard: {isArmed: state === 'refused', isSaving: state === 'sending'},
    isSending: state === 'sending',
    send,
  }
}
