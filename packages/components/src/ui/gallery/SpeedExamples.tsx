import {FlashList} from '@shopify/flash-list'
import {createContext, type RefObject, use, useEffect, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {UserProfileChanged} from '@/model/auth/profiles/userProfilesActions'
import {
  selectOneUserProfile,
  type UserProfilesRootState,
} from '@/model/auth/profiles/userProfilesSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {Avatar} from '@/ui/people/Avatar'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {samplePhoto} from './samplePhoto'

const people = Array.from({length: 1000}, (_, id) => `sample-person-${id}`)
const changedPerson = 2

const RenderCountContext = createContext<RefObject<number>>({current: 0})

const useRenderCount = () => {
  const renderCountRef = use(RenderCountContext)
  useEffect(() => {
    renderCountRef.current += 1
  })
}

function AvatarRow({userId}: {userId: string}) {
  useRenderCount()
  const name = useSelector(
    (state: UserProfilesRootState) => selectOneUserProfile(state, userId)?.fullName,
  )
  return (
    <View style={styles.row} testID="speedRow">
      <Avatar fetchUserProfile={false} size={40} userId={userId} />
      <ZorviTypography variant="body1-medium">{name}</ZorviTypography>
    </View>
  )
}

function PlainRow({name}: {name: string}) {
  useRenderCount()
  return (
    <View style={styles.row} testID="speedRow">
      <View style={styles.circle} />
      <ZorviTypography variant="body1-medium">{name}</ZorviTypography>
    </View>
  )
}

const renderAvatar = ({item}: {item: string}) => <AvatarRow userId={item} />
const renderPlain = ({item}: {item: string}) => <PlainRow name={item} />

/** Compares a long list of avatars with one without users, to measure rendering. */
export function SpeedExamples() {
  const dispatch = useAppDispatch()
  const renderCountRef = useRef(0)
  const [hasAvatars, setHasAvatars] = useState(true)
  const [plainNames, setPlainNames] = useState(people)
  const [renderCount, setRenderCount] = useState(0)

  useEffect(() => {
    people.forEach((userId, index) => {
      const profile = {fullName: userId, id: userId, profilePictureUrl: samplePhoto(index)}
      dispatch(UserProfileChanged({profile, userId}))
    })
  }, [dispatch])

  const changeOne = () => {
    renderCountRef.current = 0
    const userId = people[changedPerson] ?? ''
    const fullName = `Changed at ${Date.now()}`
    if (hasAvatars) {
      const profile = {fullName, id: userId, profilePictureUrl: samplePhoto(changedPerson)}
      dispatch(UserProfileChanged({profile, userId}))
    } else setPlainNames(names => names.with(changedPerson, fullName))
  }

  return (
    <RenderCountContext value={renderCountRef}>
      <View style={styles.buttons}>
        <NewZorviButton
          label={hasAvatars ? 'Plain rows' : 'Avatars'}
          onPress={() => setHasAvatars(!hasAvatars)}
          size="small"
        />
        <NewZorviButton label="Change one" onPress={changeOne} size="small" />
        <NewZorviButton
          label="Count"
          onPress={() => setRenderCount(renderCountRef.current)}
          size="small"
        />
      </View>
      <ZorviTypography variant="body1-medium">{`${renderCount} rows were drawn`}</ZorviTypography>
      <View style={styles.list} testID="speedList">
        {hasAvatars ? (
          <FlashList data={people} key="avatars" renderItem={renderAvatar} />
        ) : (
          <FlashList data={plainNames} key="plain" renderItem={renderPlain} />
        )}
      </View>
    </RenderCountContext>
  )
}

const styles = StyleSheet.create({
  buttons: {flexDirection: 'row', gap: StyleConstants.SPACING / 2},
  circle: {backgroundColor: NewPalette.grey[200], borderRadius: 20, height: 40, width: 40},
  list: {height: 560},
  row: {
    alignItems: 'center',
    flexDirection: 'row',
    gap: StyleConstants.SPACING / 2,
    height: 56,
  },
})
