import type {NotificationPermissionsPrompt} from './NotificationPermissionsPrompt'

type OpenPrompt = {
  context: NotificationPermissionsPrompt
  /** Nothing when it was closed in another way. */
  onAnswer: (isAllowed?: boolean) => void
}

let open: OpenPrompt | undefined
const listeners = new Set<() => void>()

/** The question that is open, for the one dialog that draws it. */
export const softPromptDialog = {
  get: () => open,
  set: (prompt: OpenPrompt | undefined) => {
    open = prompt
    for (const listener of listeners) listener()
  },
  subscribe: (listener: () => void) => {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  },
}
