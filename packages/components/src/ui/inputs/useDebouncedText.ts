import {useEffect, useState} from 'react'

/** The typed text, updated when the user has paused for `pause` ms. */
export const useDebouncedText = (text: string, pause: number) => {
  const [settledText, setSettledText] = useState(text)
  useEffect(() => {
    const timer = setTimeout(() => setSettledText(text), pause)
    return () => clearTimeout(timer)
  }, [pause, text])
  return settledText
}
