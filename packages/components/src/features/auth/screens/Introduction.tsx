import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviLogo} from '@/ui/branding/ZorviLogo'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {Spacer} from '@/ui/layout/Spacer'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {GradientHeading} from '@/ui/text/GradientHeading'

type IntroductionProps = {onCreateGroupStart: () => void; onFindGroups: () => void}

export function Introduction({onCreateGroupStart, onFindGroups}: IntroductionProps) {
  const {t} = useTranslation()
  const {matchXs, width} = useContentDimensions()
  const [barHeight, setBarHeight] = useState(0)

  return (
    <ZorviContainer maxWidth={StyleConstants.COLUMN}>
      <View style={[styles.middle, {marginBottom: barHeight}]}>
        <ZorviLogo scale={matchXs ? 0.4 : 0.6} />
        <Spacer />
        {width > 0 && (
          <GradientHeading size={matchXs ? 48 : 72} text={t('newGroup:buildYourCommunity')} />
        )}
      </View>
      <StickyBottomView onLayout={({nativeEvent}) => setBarHeight(nativeEvent.layout.height)}>
        <View style={styles.buttons}>
          <NewZorviButton
            label={t('newGroup:createGroup')}
            mode="outlined"
            onPress={onCreateGroupStart}
            size="large"
            testID={TestId.Introduction_CreateGroup}
          />
          <Spacer />
          <NewZorviButton
            label={t('newMemberOnboardings:joinGroup')}
            onPress={onFindGroups}
            size="large"
            testID={TestId.Introduction_FindGroup}
          />
        </View>
      </StickyBottomView>
    </ZorviContainer>
  )
}

const styles = StyleSheet.create({
  buttons: {padding: StyleConstants.SPACING},
  middle: {
    alignItems: 'center',
    flex: 1,
    justifyContent: 'center',
    padding: StyleConstants.SPACING,
  },
})
