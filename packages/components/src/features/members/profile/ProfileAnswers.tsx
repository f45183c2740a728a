import Instagram from '@expo/vector-icons/MaterialCommunityIcons'
import Link from 'lucide-react-native/icons/link'
import {StyleSheet, View} from 'react-native'
import {FadingPressable} from '../../../ui/buttons/FadingPressable'
import {NewPalette} from '../../../ui/look/palette'
import {ViewStyles} from '../../../ui/look/viewStyles'
import {TestId} from '../../../ui/testIds/TestId'
import {ExpandableText} from '../../../ui/text/ExpandableText'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {useTranslation} from '../../../ui/translations/useTranslation'
import type {UserProfileRecord} from '../../auth/userProfileRecord'
import {useOpenRecordLink} from '../../navigation/useOpenRecordLink'
import {useZorviNavigation} from '../../navigation/useZorviNavigation'
import {ZorviLinks} from '../../navigation/ZorviLinks'
import {AddResponseLink} from './AddResponseLink'
import {findInstagramHandle, withProtocol} from './profileRules'
import {UserProfileLabel} from './UserProfileLabel'

type ProfileAnswersProps = {
  /** The person looks at their own profile, and may fill in what is missing. */
  canAnswer: boolean
  readOnly: boolean
  userProfile: UserProfileRecord | null
}

/** What people tell everybody about themselves. */
export function ProfileAnswers({canAnswer, readOnly, userProfile}: ProfileAnswersProps) {
  const {t} = useTranslation()
  const {bio = '', goals = '', profileLink = ''} = userProfile ?? {}
  return (
    <>
      <Answer
        hasLink={!readOnly}
        isShown={bio !== '' || canAnswer}
        label={t('userProfile:aboutMe')}
        text={bio}
      />
      {profileLink !== '' && <ProfileLink profileLink={profileLink} />}
      <Answer
        hasLink
        isShown={goals !== '' || canAnswer}
        label={t('userProfile:interests')}
        text={goals}
      />
    </>
  )
}

type AnswerProps = {hasLink: boolean; isShown: boolean; label: string; text: string}

function Answer({hasLink, isShown, label, text}: AnswerProps) {
  const navigation = useZorviNavigation()
  if (!isShown) return null
  return (
    <View style={styles.answer}>
      <UserProfileLabel label={label} />
      {text !== '' ? (
        <ExpandableText numberOfLines={3}>{text}</ExpandableText>
      ) : (
        hasLink && (
          <AddResponseLink
            onPress={() => navigation.goToDeepLink(ZorviLinks.MyAccount_ProfileEdit())}
          />
        )
      )}
    </View>
  )
}

function ProfileLink({profileLink}: {profileLink: string}) {
  const openLink = useOpenRecordLink()
  const handle = findInstagramHandle(profileLink)
  return (
    <FadingPressable
      onPress={() => openLink(withProtocol(profileLink.trim()))}
      role="link"
      style={styles.link}
      testID={TestId.MyProfile_profileLink}
    >
      {handle ? (
        <Instagram color={NewPalette.fg} name="instagram" size={20} />
      ) : (
        <Link color={NewPalette.fg} size={20} />
      )}
      <ZorviTypography numberOfLines={1} style={styles.address}>
        {handle || profileLink}
      </ZorviTypography>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  address: {flexShrink: 1, textDecorationLine: 'underline'},
  answer: {gap: 4},
  link: {...ViewStyles.Row, gap: 8},
})
