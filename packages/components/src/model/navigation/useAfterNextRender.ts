import {useEffect, useState} from 'react'

/**
 * Runs a function after the state updates made before it have rendered. Closing a form right after
 * saving would still ask about unsaved changes.
 */
export const useAfterNextRender = () => {
  const [task, setTask] = useState<{run: () => void}>()
  // The task's return value must not become the effect's cleanup.
  useEffect(() => void task?.run(), [task])
  return (run: () => void) => setTask({run})
}
