import {StyleSheet, View} from 'react-native'
import {NewPalette} from '../../../ui/look/palette'
import {LeaderBoard} from './LeaderBoard'

export const LeaderBoardScreen = () => (
  <View style={styles.screen}>
    <LeaderBoard />
  </View>
)

const styles = StyleSheet.create({screen: {backgroundColor: NewPalette.bg, flex: 1}})
