import {useEffect, useState} from 'react'

/** What somebody types, once they have paused for so many milliseconds. */
export const useDebouncedText = (text: string, pause: number) => {
  const [settledText, setSettledText] = useState(text)
  useEffect(() => {
    const timer = setTimeout(() => setSettledText(text), pause)
    return () => clearTimeout(timer)
  }, [pause, text])
  return settledText
}
