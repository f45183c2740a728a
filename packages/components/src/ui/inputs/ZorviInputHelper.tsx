import {StyleSheet} from 'react-native'
import {NewPalette} from '../look/palette'
import {useAnnouncement} from '../overlays/useAnnouncement'
import {ZorviTypography} from '../text/ZorviTypography'

type ZorviInputHelperProps = {
  /** A flag colours the field and has nothing to say here. */
  error?: boolean | string
  helperText?: string
}

/** The line beside a field: what is wrong with it, else what it is for. */
export function ZorviInputHelper({error, helperText}: ZorviInputHelperProps) {
  const errorText = typeof error === 'string' ? error : ''
  const text = errorText || helperText
  useAnnouncement(errorText)
  if (!text) return null
  return (
    <ZorviTypography
      aria-live={errorText ? 'polite' : undefined}
      color={errorText ? NewPalette.error.base : NewPalette.fg}
      role={errorText ? 'alert' : undefined}
      style={styles.line}
      variant="caption-regular"
    >
      {text}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({line: {paddingLeft: 4, paddingVertical: 4}})
