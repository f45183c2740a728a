import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {ZorviTextListItem, type ZorviTextListItemProps} from '@/ui/lists/ZorviTextListItem'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type GroupSettingsSectionProps = {
  /** Titles must be unique within a section. */
  data: readonly ZorviTextListItemProps[]
  label?: string
  labelBadge?: ReactNode
}

/** A group of rows on a settings page. */
export function GroupSettingsSection({data, label, labelBadge}: GroupSettingsSectionProps) {
  return (
    <View>
      {!!label && (
        <View style={styles.label}>
          <ZorviTypography role="heading" variant="title2-semibold">
            {label}
          </ZorviTypography>
          {labelBadge}
        </View>
      )}
      <View style={styles.rows}>
        {data.map(item => (
          <ZorviTextListItem key={item.title} {...item} />
        ))}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  label: {...ViewStyles.Row, gap: 16, marginBottom: 24},
  rows: {gap: 8},
})
