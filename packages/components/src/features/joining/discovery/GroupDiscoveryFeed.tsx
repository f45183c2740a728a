import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import type {PickedLocation} from '@/ui/location/LocationFirebase'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useHardwareBack} from '@/ui/overlays/useHardwareBack'
import {TestId} from '@/ui/testIds/TestId'
import {GroupSearchResults} from './GroupSearchResults'
import {LocalDiscoveryFeed} from './LocalDiscoveryFeed'
import {LocationButton} from './LocationButton'
import {SearchByNameButton} from './SearchByNameButton'
import {SocialDiscoveryFeed} from './SocialDiscoveryFeed'
import {useStartNewGroup} from './useStartNewGroup'

/** Groups of the user's contacts, or the results of a search by place or name. */
export function GroupDiscoveryFeed() {
  const {t} = useTranslation()
  const startNewGroup = useStartNewGroup()
  const [location, setLocation] = useState<PickedLocation | null>(null)
  const [isSearching, setIsSearching] = useState(false)
  useHardwareBack(isSearching, () => setIsSearching(false))

  if (isSearching) {
    return (
      <ZorviContainer maxWidth={maxWidth}>
        <GroupSearchResults onDismiss={() => setIsSearching(false)} />
      </ZorviContainer>
    )
  }
  return (
    <ZorviContainer maxWidth={maxWidth}>
      <View style={styles.bar}>
        <View style={styles.row}>
          <LocationButton location={location} onPick={setLocation} />
          {!location && (
            <NewZorviButton
              label={t('newGroup:createGroup')}
              mode="outlined"
              onPress={startNewGroup}
              size="medium"
              style={styles.createButton}
              testID={TestId.Discovery_CreateGroup}
            />
          )}
        </View>
        {!location && <SearchByNameButton onPress={() => setIsSearching(true)} />}
      </View>
      {location ? <LocalDiscoveryFeed location={location} /> : <SocialDiscoveryFeed />}
    </ZorviContainer>
  )
}

const maxWidth = StyleConstants.COLUMN

const styles = StyleSheet.create({
  bar: {
    gap: StyleConstants.SPACING / 2,
    padding: StyleConstants.SPACING,
    paddingBottom: StyleConstants.SPACING / 2,
    paddingTop: 4,
  },
  // Fills its line if it wraps below the location button.
  createButton: {flexGrow: 1},
  // On very narrow phones the button wraps, so that the place's name isn't truncated.
  row: {flexDirection: 'row', flexWrap: 'wrap', gap: StyleConstants.SPACING / 2},
})
