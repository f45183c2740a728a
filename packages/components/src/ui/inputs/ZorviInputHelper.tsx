import {StyleSheet} from 'react-native'
import {liveRegion} from '@/ui/announcements/liveRegion'
import {useAnnouncement} from '@/ui/announcements/useAnnouncement'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type ZorviInputHelperProps = {
  /** `true` only highlights the field, which has no text here. */
  error?: boolean | string
  /** Referenced by the field's `aria-describedby`. */
  id?: string
  helperText?: string
}

/** A field's error, or its helper text if there is no error. */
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
