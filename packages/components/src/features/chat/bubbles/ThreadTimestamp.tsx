import {StyleSheet} from 'react-native'
import {shortenedHumanReadableTimestamp} from '@/model/chat/chatTimes'
import {useToday} from '@/model/time/useClock'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export function ThreadTimestamp({timestamp}: {timestamp: number}) {
  const today = useToday()
  return (
    <ZorviTypography
      align="center"
      color={NewPalette.grey[500]}
      style={styles.time}
      variant="caption-regular"
    >
      {shortenedHumanReadableTimestamp(timestamp, today)}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({time: {paddingVertical: StyleConstants.SPACING / 2}})
