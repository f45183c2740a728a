import type {ViewStyle} from 'react-native'

export const ViewStyles = {
  Centered: {alignItems: 'center', flex: 1, justifyContent: 'center'},
  Row: {alignItems: 'center', flexDirection: 'row'},
} satisfies Record<string, ViewStyle>
