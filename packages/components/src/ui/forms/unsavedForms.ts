import {useSyncExternalStore} from 'react'

const forms = new Set<string>()
const listeners = new Set<() => void>()

/** Marks a form as holding something that would be lost; answers how to take the mark away. */
export const holdUnsavedForm = (formId: string) => {
  const change = (apply: () => void) => {
    apply()
    for (const listener of listeners) listener()
  }
  change(() => forms.add(formId))
  return () => change(() => forms.delete(formId))
}

const subscribe = (listener: () => void) => {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Whether somewhere a form is unsaved: nothing may take its screen away unasked. */
export const useHasUnsavedForm = () => useSyncExternalStore(subscribe, () => forms.size > 0)
