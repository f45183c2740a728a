import {createListeners} from '@/model/store/createListeners'
import type {NotificationPermissionsPrompt} from './NotificationPermissionsPrompt'

type OpenPrompt = {
  context: NotificationPermissionsPrompt
  /** `isAllowed` is undefined if the prompt was closed without an answer. */
  onAnswer: (isAllowed?: boolean) => void
}

let open: OpenPrompt | undefined
const listeners = createListeners()

/** The open prompt, if any. One dialog component subscribes to it and renders it. */
export const softPromptDialog = {
  get: () => open,
  set: (prompt: OpenPrompt | undefined) => {
    open = prompt
    listeners.notify()
  },
  subscribe: listeners.subscribe,
}
