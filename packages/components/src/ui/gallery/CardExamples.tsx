import Calendar from 'lucide-react-native/icons/calendar'
import Camera from 'lucide-react-native/icons/camera'
import Pencil from 'lucide-react-native/icons/pencil'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {ZorviLogo} from '@/ui/branding/ZorviLogo'
import {ZorviTagline} from '@/ui/branding/ZorviTagline'
import {ZorviWordmark} from '@/ui/branding/ZorviWordmark'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {NewZeroStateCard} from '@/ui/cards/NewZeroStateCard'
import {Squircle} from '@/ui/cards/Squircle'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {ThreeDotMenu} from '@/ui/overlays/menus/ThreeDotMenu'
import {ExpandableText} from '@/ui/text/ExpandableText'
import {ZorviHyperlink} from '@/ui/text/ZorviHyperlink'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {Example} from './Example'

const longText =
  'We meet every Sunday at the north gate and walk for two or three hours, whatever the weather. ' +
  'Bring water, good shoes and something to share. New members are always welcome, and nobody is ' +
  'left behind. Routes are on https://www.zorvi.example/routes a week before.'

const japaneseText =
  '毎週日曜日に北門に集まり、天気にかかわらず二、三時間ほど歩きます。水と歩きやすい靴、それにみんなで' +
  '分け合えるものを持ってきてください。新しいメンバーはいつでも歓迎です。誰も置いていきません。' +
  'コースは一週間前にhttps://www.zorvi.example/routesでお知らせします。'

const menuItems = [
  {Icon: Pencil, label: 'Edit', onPress: () => {}},
  {Icon: Camera, disabled: true, label: 'Change the picture', onPress: () => {}},
]

export function CardExamples() {
  const [alertText, setAlertText] = useState<string[]>()
  return (
    <>
      <Example title="zero state">
        <NewZeroStateCard
          body="Plan a hike, a dinner or a call. Everyone in the group hears about it."
          buttonIcon={Calendar}
          buttonLabel="Create an event"
          buttonOnPress={() => {}}
          image={<Calendar color={NewPalette.secondary.base} size={48} />}
          title="No events yet"
        />
        <NewZeroStateCard body="Nobody has answered yet." />
      </Example>
      <Example title="card">
        <ZorviCard onPress={() => {}} style={styles.card}>
          <ZorviTypography>Press me: once in two seconds</ZorviTypography>
        </ZorviCard>
      </Example>
      <Example title="long text, links">
        <ExpandableText numberOfLines={3}>{longText}</ExpandableText>
        <ExpandableText numberOfLines={3} variant="body2-regular">
          {japaneseText}
        </ExpandableText>
        <ZorviHyperlink linkText="our map">
          <ZorviTypography>See https://www.zorvi.example/map before you come.</ZorviTypography>
        </ZorviHyperlink>
      </Example>
      <Example title="tiles">
        <View style={styles.row}>
          <Squircle label="The Hiking Club" />
          <Squircle iconMode="circle" label="Book club" size={48} />
          <Squircle
            Icon={Camera}
            backgroundColor="gradient"
            color="white"
            iconSize={24}
            size={48}
          />
          <Squircle icon="heart" iconSize={24} />
          <Squircle busy size={48} />
          <Squircle imageUri="https://zorvi.example/missing.jpg" size={48} />
        </View>
      </Example>
      <Example title="icon buttons">
        <View style={styles.row}>
          <ZorviIconButton Icon={Pencil} label="Edit" />
          <ZorviIconButton icon="message-text" label="Chat" />
          <ZorviIconButton Icon={Camera} disabled label="Disabled" />
          <ZorviIconButton Icon={Camera} busy label="Busy" />
          <ZorviIconButton
            Icon={Calendar}
            label="A label that is too long"
            style={{maxWidth: 100}}
          />
          <ThreeDotMenu items={menuItems} title="Event options" />
          <ThreeDotMenu buttonLabel="Options" items={menuItems} title="Event options" />
        </View>
      </Example>
      <Example title="alert">
        <NewZorviButton
          label="Tell me"
          mode="outlined"
          onPress={() => setAlertText(['Signed out', 'You signed out on another phone.'])}
        />
        <ZorviAlert onDismiss={() => setAlertText(undefined)} text={alertText} />
      </Example>
      <Example title="brand">
        <View style={styles.row}>
          <ZorviLogo scale={0.6} />
          <ZorviLogo scale={0.12} />
          <ZorviWordmark height={60} />
        </View>
        <ZorviTagline context="controls" />
      </Example>
    </>
  )
}

const styles = StyleSheet.create({
  card: {padding: StyleConstants.SPACING},
  row: {
    alignItems: 'center',
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: StyleConstants.SPACING,
  },
})
