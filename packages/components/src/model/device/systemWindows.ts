/**
 * In ms, longer than the closing animation of the photo picker, the camera and the calendar's form. iOS reports
 * their results when this animation starts, and has no event for its end.
 */
export const systemClosingTime = 1000

let count = 0

/** System windows that may be in front of the app, including while they close. */
const inFront = new Set<object>()
const waiting = new Set<() => void>()

const runWaiting = () => {
  if (inFront.size > 0) return
  const callbacks = [...waiting]
  waiting.clear()
  for (const run of callbacks) run()
}

/**
 * Wraps system UI that covers the app, such as the camera, a share sheet or a bank's page. Phones may end the
 * app meanwhile; while `hasSystemWindow` is true, the app saves the open screen to restore it.
 *
 * `closingTime`: how long the window is still visible after it has reported its result, in ms.
 */
export const withSystemWindow = async <Answer>(
  open: () => Promise<Answer>,
  closingTime = 0,
): Promise<Answer> => {
  const systemWindow = {}
  const handleClosed = () => {
    inFront.delete(systemWindow)
    runWaiting()
  }
  count++
  inFront.add(systemWindow)
  try {
    return await open()
  } finally {
    count--
    if (closingTime > 0) setTimeout(handleClosed, closingTime)
    else handleClosed()
  }
}

export const hasSystemWindow = () => count > 0

/** Returns whether the app may be covered by a system window. If so, calls `run` when it no longer is. */
export const waitForSystemWindows = (run: () => void) => {
  if (inFront.size > 0) waiting.add(run)
  return inFront.size > 0
}

/**
 * Call when the user touches the app: no system window covers it. A photo picker reports its result only after
 * it has read the photos, and a window that failed to open reports none.
 */
export const handleAppTouched = () => {
  inFront.clear()
  runWaiting()
}
