import {LinearGradient} from 'expo-linear-gradient'
import {useContext} from 'react'
import {Platform, ScrollView, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import events from '@/assets/newGroupEvents.png'
import navigationBar from '@/assets/newGroupNavigation.png'
import topics from '@/assets/newGroupTopics.png'
import upcoming from '@/assets/newGroupUpcoming.png'
import phone from '@/assets/phone.png'
import {sampleGroups} from '@/features/groups/sampleGroups'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectUserSettingsFetched} from '@/model/auth/settings/userSettingsSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {Spinner} from '@/ui/buttons/Spinner'
import {GandroContext} from '@/ui/flow/GandroContext'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {TestId} from '@/ui/testIds/TestId'
import {GradientHeading} from '@/ui/text/GradientHeading'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {NewGroupFlowSteps} from '../NewGroupFlowSteps'
import {NewGroupNavContainer} from '../NewGroupNavContainer'

/** Describes what a group offers. */
export function NewGroupEducation() {
  const logger = useLoggingService()
  const {onNext} = useContext(GandroContext)
  const isReady = useSelector(selectUserSettingsFetched)
  const {t} = useTranslation()
  return (
    <NewGroupNavContainer
      buttonLabel={isReady ? t('shared:next') : null}
      onNext={() => {
        logger.logEvent(AnalyticsEvent.NewGroupEducation_CreateGroup)
        void onNext()
      }}
      screen={NewGroupFlowSteps.EDUCATION}
      testIdNext={TestId.NewGroup_Education_Submit}
    >
      {isReady ? <GroupIntroduction /> : <Spinner size="large" style={styles.spinner} />}
    </NewGroupNavContainer>
  )
}

function GroupIntroduction() {
  const {t} = useTranslation()
  return (
    // Focusable, because browsers only scroll the focused element with the keyboard.
    <View style={styles.content} tabIndex={0}>
      <View style={styles.heading}>
        <GradientHeading lineHeight={35} size={30} text={t('newGroup:buildYourCommunityOnZorvi')} />
      </View>
      <ScrollView
        contentContainerStyle={styles.examples}
        horizontal
        showsHorizontalScrollIndicator={false}
        style={styles.wide}
        tabIndex={0}
      >
        {sampleGroups.map(({name, picture}) => (
          <View key={name} style={styles.example}>
            <ZorviImage source={picture} style={styles.examplePicture} />
            <LinearGradient
              colors={['transparent', '#0009']}
              style={[StyleSheet.absoluteFill, styles.rounded]}
            />
            <ZorviTypography color={NewPalette.white} style={styles.exampleName}>
              {t(name)}
            </ZorviTypography>
          </View>
        ))}
      </ScrollView>
      <HorizontalSeparator />
      <ZorviTypography align="center" variant="body1-medium">
        {t('newGroup:zorviIsFree')}
      </ZorviTypography>
      <View style={styles.topics}>
        <ZorviImage resizeMode="contain" source={topics} style={styles.whole} />
        <ZorviImage resizeMode="contain" source={events} style={styles.events} />
      </View>
      <HorizontalSeparator />
      <ZorviTypography align="center" variant="body1-medium">
        {t('newGroup:accessYourGroupWithoutDownloadApp')}
      </ZorviTypography>
      <View style={styles.upcoming}>
        <ZorviImage resizeMode="contain" source={upcoming} style={styles.whole} />
        <ZorviImage resizeMode="contain" source={navigationBar} style={styles.navigationBar} />
        <ZorviImage resizeMode="contain" source={phone} style={styles.phone} />
      </View>
    </View>
  )
}

const {ROUNDNESS, SPACING} = StyleConstants

const styles = StyleSheet.create({
  content: {alignItems: 'center', gap: SPACING, paddingBottom: SPACING * 3},
  events: {bottom: -24, height: 120, position: 'absolute', right: -14, width: 150},
  example: {height: 245, width: 170},
  exampleName: {
    bottom: SPACING,
    fontSize: 14,
    fontWeight: '600',
    left: SPACING,
    lineHeight: 18,
    maxWidth: 136,
    position: 'absolute',
  },
  examplePicture: {borderRadius: ROUNDNESS, height: '100%', width: '100%'},
  examples: {gap: SPACING, paddingHorizontal: SPACING},
  heading: {justifyContent: 'center', minHeight: Platform.OS === 'android' ? 120 : 100},
  navigationBar: {height: 150, left: -18, position: 'absolute', top: 36, width: 50},
  phone: {bottom: -34, height: 150, position: 'absolute', right: -12, width: 80},
  rounded: {borderRadius: ROUNDNESS},
  spinner: {marginTop: SPACING * 6},
  topics: {height: 240, marginBottom: SPACING * 2, maxWidth: '100%', width: 330},
  upcoming: {height: 210, marginBottom: SPACING * 3, maxWidth: '100%', width: 310},
  whole: {height: '100%', width: '100%'},
  // Extends to the screen's edges, which shows that the row scrolls.
  wide: {alignSelf: 'stretch', marginHorizontal: -SPACING},
})
