import {useState} from 'react'

/** The state of a `DigitCodeInput`: one text a box, '' for an empty one. */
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
