/*
 * Stacks an opaque `MobileHeader` above the children, so they start below the bar. Its
 * `BackButton` gets no `onPress` and therefore always goes back in the navigation.
 */
import type {ReactNode} from 'react'
import {View} from 'react-native'
import {SharedStyles} from '../SharedStyles'
import {BackButton} from './BackButton'
import {MobileHeader} from './MobileHeader'

type TitledScreenProps = {children: ReactNode; title: string; underline?: boolean}

/** A screen with a title and a back button. */
export const TitledScreen = ({children, title, underline}: TitledScreenProps) => (
  <View style={SharedStyles.screenContainer}>
    <MobileHeader left={<BackButton />} title={title} underline={underline} />
    {children}
  </View>
)
