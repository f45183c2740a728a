import {useEffect, useState} from 'react'

/**
 * True for a second after the displayed terms appear or change. Disables the buy button meanwhile, so that
 * a double press on "Next", or a press right after a price change, doesn't buy. `terms` is empty while none
 * are shown.
 */
export const useHasJustChanged = (terms: string) => {
  const [lastTerms, setLastTerms] = useState(terms)
  useEffect(() => {
    const timer = setTimeout(() => setLastTerms(terms), terms ? 1000 : 0)
    return () => clearTimeout(timer)
  }, [terms])
  return terms !== '' && terms !== lastTerms
}
