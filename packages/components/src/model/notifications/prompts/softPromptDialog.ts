import {createListeners} from '@/model/store/createListeners'
import type {NotificationPermissionsPrompt} from './NotificationPermissionsPrompt'

type OpenPrompt = {
  context: NotificationPermissionsPrompt
  /** Nothing when it was closed in another way. */
  onAnswer: (isAllowed?: boolean) => void
}

let open: OpenPrompt | undefined
const listeners = createListeners()

/** The question that is open, for the one dialog that draws it. */
export const softPromptDialog = {
  get: () => open,
  set: (prompt: OpenPrompt | undefined) => {
    open = prompt
    listeners.tell()
  },
  subscribe: listeners.subscribe,
}
