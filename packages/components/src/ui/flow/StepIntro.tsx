import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** What a step is about: its title, and a text under it. */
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

/** A step is a page of its own. */
const stepTitle: object = {'aria-level': 1}

const styles = StyleSheet.create({intro: {gap: StyleConstants.SPACING / 2}})
