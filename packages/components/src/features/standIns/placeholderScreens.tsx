/*
 * Supplies a screen by name for places that have no real one. placeholderFor makes a component for
 * a name and remembers it in a map shared by the module; that component draws a header with a back
 * button and, beneath it, a preview of what will come. The preview looks up its icon and titles in
 * the areas table and picks the language while it renders. A name that the table lacks still gets
 * a screen, with a fallback icon and no title.
 */
import type {LucideIcon} from 'lucide-react-native'
import CalendarDays from 'lucide-react-native/icons/calendar-days'
import CircleUser from 'lucide-react-native/icons/circle-user'
import FileText from 'lucide-react-native/icons/file-text'
import Gift from 'lucide-react-native/icons/gift'
import MessagesSquare from 'lucide-react-native/icons/messages-square'
import Settings from 'lucide-react-native/icons/settings'
import Sprout from 'lucide-react-native/icons/sprout'
import Users from 'lucide-react-native/icons/users'
import Wallet from 'lucide-react-native/icons/wallet'
import type {ComponentType} from 'react'
import {StyleSheet, View} from 'react-native'
import {BackButton} from '../../ui/layout/BackButton'
import {MobileHeader} from '../../ui/layout/MobileHeader'
import {NewPalette} from '../../ui/look/palette'
import {StyleConstants} from '../../ui/look/styleConstants'
import {ZorviTypography} from '../../ui/text/ZorviTypography'
import {useTranslation} from '../../ui/translations/useTranslation'

/**
 * What will stand in each place that is not built yet, in English and Japanese. An area that lands
 * takes its lines away and names its screens in navigation/screens.ts.
 */
const areas: {Icon: LucideIcon; screens: Record<string, [english: string, japanese: string]>}[] = [
  {
    Icon: CalendarDays,
    screens: {
      AddEventScreen: ['A new event', '新しいイベント'],
      CollabRequestScreen: [
        'An event that two groups hold together',
        '2つのグループの合同イベント',
      ],
      EditEventScreen: ['The editor of an event', 'イベントの編集'],
      EventScreen: ['An event, its guests and your answer', 'イベントの詳細と参加の返事'],
      GroupFeed_EventScreen: ['An event, its guests and your answer', 'イベントの詳細と参加の返事'],
      PublicEventScreen: ['An event that is open to you', 'あなたも参加できるイベント'],
    },
  },
  {
    Icon: MessagesSquare,
    screens: {},
  },
  {
    Icon: Users,
    screens: {},
  },
  {
    Icon: Wallet,
    screens: {
      MyMembershipScreen: ['Your membership in this group', 'あなたのメンバーシップ'],
      MyPaymentsScreen: ['What you have paid', 'お支払いの履歴'],
    },
  },
  {
    Icon: CircleUser,
    screens: {
      AccountSettingsScreen: ['How you sign in', 'ログイン方法'],
      ChangeLoginScreen: ['A new email address', '新しいメールアドレス'],
      ChangePasswordScreen: ['A new password', '新しいパスワード'],
      EditPrivateInfoScreen: ['What only the group’s leaders see of you', 'リーダーだけが見る情報'],
      MissingPrivateInfoScreen: [
        'What the group’s leaders need to know of you',
        'リーダーに伝えておく情報',
      ],
      MyAccountScreen: ['You, as others see you', 'あなたのプロフィール'],
      MyGroupProfileScreen: ['What you tell this group about yourself', 'このグループでの自己紹介'],
      MyGroupSettingsScreen: ['Your settings in this group', 'このグループでの設定'],
      MyProfileEditScreen: ['Your name, photos and interests', '名前、写真、興味のあること'],
      MySettingsScreen: ['Your settings', '設定'],
      NotificationSettingsScreen: ['What you want to hear of', '受け取るお知らせ'],
      PhoneNumberVerificationCodeScreen: [
        'The code that was sent to your phone',
        '届いた確認コード',
      ],
      PhoneNumberVerificationConfirmScreen: ['Your verified phone number', '確認済みの電話番号'],
      PhoneNumberVerificationScreen: ['Your phone number', '電話番号'],
    },
  },
  {
    Icon: Gift,
    screens: {
      AddBenefitScreen: ['A new benefit for members', 'メンバー向けの新しい特典'],
      BenefitDetailsScreen: ['What a benefit offers', '特典の内容'],
      ManageBenefitScreen: ['The editor of a benefit', '特典の編集'],
    },
  },
  {
    Icon: FileText,
    screens: {
      DocumentAddScreen: ['A new page of the group', 'グループの新しいページ'],
      DocumentViewScreen: ['A page of the group', 'グループのページ'],
      DocumentWriteScreen: ['The editor of a group’s page', 'グループのページの編集'],
      WaiverAdminScreen: ['What members sign', 'メンバーが署名する書類'],
      WaiverScreen: ['What to sign before you take part', '参加の前に署名する書類'],
      WaiverViewScreen: ['What you have signed', '署名した書類'],
    },
  },
  {
    Icon: Settings,
    screens: {
      GroupAdminScreen: ['All that leaders look after', 'リーダーのための管理画面'],
    },
  },
]

/**
 * Searches the areas in order and takes the first whose screens have the name as a key.
 * MyPaymentsScreen, for example, gives the Wallet icon and the pair that starts with 'What you
 * have paid'. A name without an area gives the Sprout icon and undefined titles, which the caller
 * has to handle.
 */
const findPromise = (name: string) => {
  const area = areas.find(({screens}) => name in screens)
  return {Icon: area?.Icon ?? Sprout, titles: area?.screens[name]}
}

function Preview({name}: {name: string}) {
  const {i18n} = useTranslation()
  const {Icon, titles} = findPromise(name)
  // Without the fallback pair, destructuring undefined would throw for a name that is not in the
  // table.
  const [english, japanese] = titles ?? ['', '']
  // The prefix test takes regional tags too: 'ja' and 'ja-JP' both give Japanese, and any other
  // language gets English. The title and the sentence beneath it follow the same flag, so they
  // cannot differ in language.
  const isJapanese = i18n.language.startsWith('ja')
  return (
    <View style={styles.preview}>
      <View style={styles.picture}>
        <Icon color={NewPalette.secondary.base} size={40} strokeWidth={1.5} />
      </View>
      <ZorviTypography align="center" role="heading" variant="title1-semibold">
        {isJapanese ? japanese : english}
      </ZorviTypography>
      <ZorviTypography align="center" color={NewPalette.grey[500]} variant="body2-regular">
        {isJapanese
          ? 'ただいま準備中です。もう少しお待ちください。'
          : 'We’re still working on this. It will be here soon.'}
      </ZorviTypography>
    </View>
  )
}

/**
 * The header stands outside the padded content and so reaches the edges of the screen. The content
 * grows to fill the height that is left, which gives the preview room to centre itself.
 */
function Placeholder({name}: {name: string}) {
  return (
    <View style={styles.screen}>
      <MobileHeader left={<BackButton />} underline />
      <View style={styles.content}>
        <Preview name={name} />
      </View>
    </View>
  )
}

/**
 * Lives as long as the module and gains one entry for each distinct name that is asked for;
 * entries are not removed.
 */
const placeholders = new Map<string, ComponentType>()

/** Stands for a screen whose area is not built yet; the same component each time. */
export const placeholderFor = (name: string) => {
  // React tells component types apart by identity. A new function for the same name would count as
  // another type, and React would unmount the open screen and mount a fresh one.
  const known = placeholders.get(name)
  if (known) return known
  // The closure carries the name, so the component needs no props. It has to be stored before it
  // is returned, or the next call would make a second one.
  const PlaceholderScreen = () => <Placeholder name={name} />
  placeholders.set(name, PlaceholderScreen)
  return PlaceholderScreen
}

/**
 * The picture is a circle because its radius of 48 is half its side of 96; change the three
 * numbers together.
 */
const styles = StyleSheet.create({
  content: {flexGrow: 1, gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  picture: {
    alignItems: 'center',
    backgroundColor: NewPalette.grey[100],
    borderRadius: 48,
    height: 96,
    justifyContent: 'center',
    marginBottom: StyleConstants.SPACING / 2,
    width: 96,
  },
  preview: {
    alignItems: 'center',
    alignSelf: 'center',
    flexGrow: 1,
    gap: StyleConstants.SPACING / 2,
    justifyContent: 'center',
    maxWidth: 320,
    // The eye takes a little above the middle for the middle.
    paddingBottom: 5 * StyleConstants.SPACING,
  },
  screen: {backgroundColor: NewPalette.bg, flex: 1},
})
