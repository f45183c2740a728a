import type {ReactNode} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'

/** One declared step of a flow. */
export type GandroColumn = {
  columnStyle?: StyleProp<ViewStyle>
  element: (visible: boolean) => ReactNode
  /** The step's screen name, which is unique within its flow. */
  key: string
  screenName: string
  /** Whether the step applies, given what the flow knows by now. */
  shouldShow: (data: object) => Promise<boolean>
}
