import {useHardwareBack} from '@/ui/overlays/useHardwareBack'

/**
 * While enabled, Android's back button calls `onBack` instead of leaving the screen. Screens opened above
 * this one handle it first.
 */
export const useSystemBack: (isOn: boolean, onBack: () => void) => void = useHardwareBack

/** Only browsers have a history entry to remove. */
export const removeExtraHistoryEntry = async (): Promise<void> => undefined
