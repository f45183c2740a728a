import {useState} from 'react'

/** State of a `DigitCodeInput`: one string per box, '' if empty. */
export const useDigitCodeInput = ({numDigits = 6}: {numDigits?: number} = {}) => {
  const emptyBoxes = () => Array.from({length: numDigits}, () => '')
  const [digits, setDigits] = useState(emptyBoxes)
  return {
    digits,
    isFilled: digits.every(Boolean),
    reset: () => setDigits(emptyBoxes()),
    setDigits,
    value: digits.join(''),
  }
}
