import {StyleSheet} from 'react-native'
import {liveRegion} from '@/ui/announcements/liveRegion'
import {useAnnouncement} from '@/ui/announcements/useAnnouncement'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type ZorviInputHelperProps = {
  /** A flag colours the field and has nothing to say here. */
  error?: boolean | string
  /** By which the field names the line that describes it. */
  id?: string
  helperText?: string
}

/** The line beside a field: what is wrong with it, else what it is for. */
export function ZorviInputHelper({error, helperText, id}: ZorviInputHelperProps) {
  const errorText = typeof error === 'string' ? error : ''
  const text = errorText || helperText
  useAnnouncement(errorText)
  if (!text) return null
  return (
    <ZorviTypography
      {...(errorText ? liveRegion : undefined)}
      color={errorText ? NewPalette.error.base : NewPalette.fg}
      id={id}
      style={styles.line}
      variant="caption-regular"
    >
      {text}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({line: {paddingLeft: 4, paddingVertical: 4}})
