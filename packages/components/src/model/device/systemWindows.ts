let count = 0

/** For a picker, a sheet or a bank's question, which lie over the app: its answer must find it running. */
export const withSystemWindow = async <Answer>(open: () => Promise<Answer>): Promise<Answer> => {
  count++
  try {
    return await open()
  } finally {
    count--
  }
}

export const hasSystemWindow = () => count > 0
