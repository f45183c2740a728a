import type {ReactNode} from 'react'
import {View} from 'react-native'
import {SharedStyles} from '../SharedStyles'
import {BackButton} from './BackButton'
import {MobileHeader} from './MobileHeader'

type TitledScreenProps = {children: ReactNode; title: string; underline?: boolean}

/** A screen of its own, with its title and the way back above it. */
export const TitledScreen = ({children, title, underline}: TitledScreenProps) => (
  <View style={SharedStyles.screenContainer}>
    <MobileHeader left={<BackButton />} title={title} underline={underline} />
    {children}
  </View>
)
