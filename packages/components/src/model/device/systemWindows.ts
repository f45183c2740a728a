let count = 0

/**
 * Wraps system UI that covers the app, such as the camera, a share sheet or a bank's page. Phones may end the
 * app meanwhile; while `hasSystemWindow` is true, the app saves the open screen to restore it.
 */
export const withSystemWindow = async <Answer>(open: () => Promise<Answer>): Promise<Answer> => {
  count++
  try {
    return await open()
  } finally {
    count--
  }
}

export const hasSystemWindow = () => count > 0
