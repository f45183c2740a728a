import {useHardwareBack} from '@/ui/overlays/useHardwareBack'

/** While on, the phone's back button does this instead of leaving the screen. */
export const useSystemBack = (isOn: boolean, onBack: () => void): void =>
  useHardwareBack(isOn, onBack)

/** Only browsers keep a list of pages. */
export const leaveSpareEntry = async (): Promise<void> => undefined
