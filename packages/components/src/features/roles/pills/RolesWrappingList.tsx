import {StyleSheet, View} from 'react-native'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {RolePill} from './RolePill'

type RolesWrappingListProps = {context: string; data?: readonly RoleRecord[]}

export function RolesWrappingList({context, data = []}: RolesWrappingListProps) {
  if (data.length === 0) return null
  return (
    <View style={styles.rows}>
      {data.map(role => (
        <RolePill
          context={context}
          key={role.id}
          role={role}
          style={styles.pill}
          testID={`role-pill-${role.id}`}
          variant="dark"
        />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  // Truncates long names at the screen's edge.
  pill: {flexShrink: 1},
  rows: {flexDirection: 'row', flexWrap: 'wrap', maxWidth: '100%', rowGap: 8},
})
