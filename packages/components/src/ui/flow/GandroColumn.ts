import type {ReactNode} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'

/** A declared step of a flow. */
export type GandroColumn = {
  columnStyle?: StyleProp<ViewStyle>
  element: (visible: boolean) => ReactNode
  /** The step's screen name, unique within its flow. */
  key: string
  screenName: string
  /** Whether to show the step, given the flow's data so far. */
  shouldShow: (data: object) => Promise<boolean>
}
