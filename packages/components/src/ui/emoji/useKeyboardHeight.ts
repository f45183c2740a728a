import {useEffect, useState} from 'react'
import {Keyboard} from 'react-native'

/** How much of the screen the on-screen keyboard covers; 0 in a browser. */
export const useKeyboardHeight = () => {
  const [height, setHeight] = useState(0)
  useEffect(() => {
    const shown = Keyboard.addListener('keyboardWillShow', ({endCoordinates}) =>
      setHeight(endCoordinates.height),
    )
    const hidden = Keyboard.addListener('keyboardWillHide', () => setHeight(0))
    return () => {
      shown.remove()
      hidden.remove()
    }
  }, [])
  return height
}
