import {createContext, type ReactNode, useContext, useMemo, useState} from 'react'
import {BuildVariant} from '@/config/buildVariants'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'

type DemoState = readonly [isAlertVisible: boolean, setIsAlertVisible: (isVisible: boolean) => void]

const DemoContext = createContext<DemoState>([false, () => undefined])

export function DemoContextProvider({children}: {children: ReactNode}) {
  const {t} = useTranslation()
  const [isVisible, setIsVisible] = useState(false)
  const state = useMemo(() => [isVisible, setIsVisible] as const, [isVisible])
  return (
    <DemoContext.Provider value={state}>
      {children}
      {/* Mounted when it opens, so that it appears above a sheet that opened earlier. */}
      {isVisible && (
        <ZorviAlert
          onDismiss={() => setIsVisible(false)}
          text={[t('demo:disabled'), t('demo:disabledBody')]}
        />
      )}
    </DemoContext.Provider>
  )
}

/** Lets a control show an alert in the demo instead of a feature that needs a real group. */
export const useDemo = () => {
  const {BUILD_VARIANT} = useZorviConfig()
  const [, setIsAlertVisible] = useContext(DemoContext)
  return {
    isDemo: BUILD_VARIANT === BuildVariant.DEMO,
    showFeatureDisabledAlert: () => setIsAlertVisible(true),
  }
}
