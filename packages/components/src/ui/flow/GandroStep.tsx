import type {ComponentType} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'

export type GandroStepComponentProps = {
  screenName: string
  /** It is the step on screen. */
  visible: boolean
}

type GandroStepComponent = ComponentType<GandroStepComponentProps> & {
  /** Whether the step applies; without it, it always does. */
  shouldShow?(data: object): Promise<boolean>
}

export type GandroStepProps = {
  columnStyle?: StyleProp<ViewStyle>
  component: GandroStepComponent
  screenName: string
}

/** Declares one step of the container around it. */
export function GandroStep(_props: GandroStepProps) {
  return null
}
