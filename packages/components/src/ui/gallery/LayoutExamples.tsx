import Camera from 'lucide-react-native/icons/camera'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {DropShadow} from '@/ui/layout/DropShadow'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {ExpandableView} from '@/ui/layout/ExpandableView'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {NavigationBar} from '@/ui/layout/NavigationBar'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {Example} from './Example'

const lines = Array.from({length: 12}, (_, index) => `Line ${index + 1}`)

const longTitle = 'Saturday morning runners of the northern riverside'

export function LayoutExamples() {
  const [isHeaderShown, setIsHeaderShown] = useState(true)
  const [isOpen, setIsOpen] = useState(true)
  const [isInnerOpen, setIsInnerOpen] = useState(false)
  const {matchMd, matchSm, matchXs, width} = useContentDimensions()
  return (
    <>
      <Example title="header">
        <MobileHeader left={<BackButton />} title="Event details" underline />
      </Example>
      <Example title="header with a long title and a button">
        <MobileHeader
          left={<BackButton />}
          right={<SimpleIconButton Icon={Camera} accessibilityLabel="Add a photo" size={24} />}
          title={longTitle}
        />
      </Example>
      <Example title="header over a photo, hidden at will">
        <View style={styles.photo}>
          <MobileHeader
            left={<BackButton backgroundColor={NewPalette.bg} />}
            transparent
            visible={isHeaderShown}
          />
        </View>
        <NewZorviButton
          label={isHeaderShown ? 'Hide the header' : 'Show the header'}
          mode="outlined"
          onPress={() => setIsHeaderShown(!isHeaderShown)}
          size="minuscule"
        />
      </Example>
      <Example title="expandable view, with another inside">
        <NewZorviButton
          label={isOpen ? 'Close' : 'Open'}
          mode="outlined"
          onPress={() => setIsOpen(!isOpen)}
          size="minuscule"
        />
        <ExpandableView visible={isOpen}>
          <View style={styles.block}>
            <ZorviTypography>The optional part of a form.</ZorviTypography>
            <NewZorviButton
              label={isInnerOpen ? 'Less' : 'More'}
              mode="text"
              onPress={() => setIsInnerOpen(!isInnerOpen)}
              size="minuscule"
            />
            <ExpandableView visible={isInnerOpen}>
              <ZorviTypography>{longTitle}</ZorviTypography>
              <ZorviTypography>{longTitle}</ZorviTypography>
            </ExpandableView>
          </View>
        </ExpandableView>
        <HorizontalSeparator size={0} />
      </Example>
      <Example title="a scroll view that shows it has moved">
        <View style={styles.frame}>
          <DropShadowScrollView>
            {lines.map(line => (
              <ZorviTypography key={line}>{line}</ZorviTypography>
            ))}
          </DropShadowScrollView>
        </View>
      </Example>
      <Example title="a bar at the bottom, casting a shadow upwards">
        <View style={styles.frame}>
          <ZorviContainer maxWidth="xs">
            <ZorviTypography>{longTitle}</ZorviTypography>
          </ZorviContainer>
          <StickyBottomView>
            <DropShadow invert visible />
            <View style={styles.block}>
              <NewZorviButton label="Join" />
            </View>
          </StickyBottomView>
        </View>
      </Example>
      <Example title="one step of several">
        <NavigationBar buttonLabel="Continue" onSkip={() => undefined} />
        <NavigationBar busy buttonLabel="Continue" />
      </Example>
      <Example title="window">
        <ZorviTypography variant="body2-regular">
          {`${width} wide; narrower than 600: ${matchXs}, 960: ${matchSm}, 1280: ${matchMd}`}
        </ZorviTypography>
      </Example>
    </>
  )
}

const styles = StyleSheet.create({
  block: {gap: StyleConstants.SPACING / 2, padding: StyleConstants.SPACING / 2},
  frame: {borderColor: NewPalette.grey[200], borderWidth: 1, height: 160, overflow: 'hidden'},
  photo: {backgroundColor: NewPalette.secondary.light, height: 120, overflow: 'hidden'},
})
