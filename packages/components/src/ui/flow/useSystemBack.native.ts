import {useContext} from 'react'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'
import {useHardwareBack} from '@/ui/overlays/useHardwareBack'

/**
 * While on, the phone's back button does this instead of leaving the screen. A screen that lies over this
 * one goes first.
 */
export const useSystemBack = (isOn: boolean, onBack: () => void): void => {
  const isInView = useContext(ScreenInViewContext)
  useHardwareBack(isOn && isInView, onBack)
}

/** Only browsers keep a list of pages. */
export const leaveSpareEntry = async (): Promise<void> => undefined
