import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Title and optional text of a step. */
export function StepIntro({children, title}: {children?: ReactNode; title: string}) {
  return (
    <View style={styles.intro}>
      <ZorviTypography {...stepTitle} role="heading" variant="title2-semibold">
        {title}
      </ZorviTypography>
      {children ? <ZorviTypography>{children}</ZorviTypography> : null}
    </View>
  )
}

/** Each step counts as a page, so its title is a level 1 heading. */
const stepTitle: object = {'aria-level': 1}

const styles = StyleSheet.create({intro: {gap: StyleConstants.SPACING / 2}})
