import {StyleSheet, View} from 'react-native'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {BackButton} from '@/ui/layout/header/BackButton'
import {CoverFrame} from '@/ui/layout/header/CoverFrame'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {ReferZorvi} from './ReferZorvi'

export function ReferZorviScreen() {
  const navigation = useZorviNavigation()
  return (
    <View style={SharedStyles.screenContainer}>
      <CoverFrame>
        <MobileHeader
          left={<BackButton onPress={() => navigation.openDrawer()} style={styles.back} />}
          maxWidth="100%"
          transparent
        />
        <ReferZorvi />
      </CoverFrame>
    </View>
  )
}

// Aligned with the text below.
const styles = StyleSheet.create({back: {marginStart: -2}})
