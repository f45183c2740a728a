import {useEffect, useState} from 'react'

/**
 * Does something once everything that was set before it is drawn: a form that has just been saved
 * still asks about unsaved changes until then.
 */
export const useAfterNextRender = () => {
  const [task, setTask] = useState<{run: () => void}>()
  // What the task answers is no clean-up.
  useEffect(() => void task?.run(), [task])
  return (run: () => void) => setTask({run})
}
