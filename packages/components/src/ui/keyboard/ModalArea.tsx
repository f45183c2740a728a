import {View, type ViewProps} from 'react-native'

/** The content of a modal. */
export const ModalArea = (props: ViewProps) => <View {...props} />
