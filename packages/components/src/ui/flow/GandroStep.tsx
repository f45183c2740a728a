import type {ComponentType} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'

export type GandroStepComponentProps = {
  screenName: string
  /** Whether the step is active. */
  visible: boolean
}

type GandroStepComponent = ComponentType<GandroStepComponentProps> & {
  /** Default: always shown. */
  shouldShow?(data: object): Promise<boolean>
}

export type GandroStepProps = {
  columnStyle?: StyleProp<ViewStyle>
  component: GandroStepComponent
  screenName: string
}

/** Declares a step of the surrounding `GandroContainer`. */
export function GandroStep(_props: GandroStepProps) {
  return null
}
