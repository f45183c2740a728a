import Search from 'lucide-react-native/icons/search'
import X from 'lucide-react-native/icons/x'
import {useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import type {GroupSearchResult} from '@/model/groups/discovery/groupSearchIndex'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {DropShadow} from '@/ui/layout/DropShadow'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {FlatList} from '@/ui/lists/FlatList'
import {StyleConstants} from '@/ui/look/styleConstants'
import {SkeletonGroupCards} from './DiscoveryGroupCard'
import {DiscoveryHeader} from './DiscoveryHeader'
import {DiscoveryStyles, useDiscoveryListStyle} from './DiscoveryStyles'
import {GroupCard, GroupCardUiType} from './GroupCard'
import {NoGroupsFound} from './NoGroupsFound'
import {useGroupSearchState} from './useGroupSearchState'

/** Searches groups by name while the user types. */
export function GroupSearchResults({onDismiss}: {onDismiss: () => void}) {
  const {t} = useTranslation()
  const [text, setText] = useState('')
  const [isScrolled, setIsScrolled] = useState(false)
  const search = useGroupSearchState({enabled: text !== '', filterText: text})

  return (
    <View style={styles.panel}>
      <View style={styles.field}>
        <NewZorviTextInput
          LeftIcon={Search}
          RightComponent={
            <SimpleIconButton
              Icon={X}
              accessibilityLabel={t('shared:close')}
              onPress={onDismiss}
              size={16}
            />
          }
          autoCapitalize="none"
          autoComplete="off"
          autoFocus
          hitSlop={20}
          onChangeText={setText}
          placeholder={t('groupDiscovery:searchByName')}
          returnKeyType="search"
          value={text}
        />
      </View>
      <View style={styles.results}>
        {text !== '' && <Results onScrolled={setIsScrolled} search={search} text={text} />}
        <DropShadow visible={isScrolled && text !== ''} />
      </View>
    </View>
  )
}

type ResultsProps = {
  onScrolled: (isScrolled: boolean) => void
  search: ReturnType<typeof useGroupSearchState>
  text: string
}

function Results({onScrolled, search, text}: ResultsProps) {
  const listStyle = useDiscoveryListStyle()
  const navigation = useZorviNavigation()
  const {isError, retry, searchedText, searchResults} = search
  const header = <DiscoveryHeader name={text} textKey="groupDiscovery:groupsNamedX" />

  if (!searchResults || searchResults.length === 0) {
    return (
      <View style={DiscoveryStyles.list}>
        {header}
        {searchResults ? (
          <NoGroupsFound name={searchedText} textKey="groupDiscovery:noGroupsNamedX" />
        ) : isError ? (
          <RetryNote onRetry={retry} />
        ) : (
          searchedText !== '' && <SkeletonGroupCards />
        )}
      </View>
    )
  }

  const renderGroup = ({item}: {item: GroupSearchResult}) => (
    <View style={DiscoveryStyles.row}>
      <GroupCard
        community={item}
        onPress={navigation.goToGroupPage}
        uiType={GroupCardUiType.SEARCH_RESULT}
      />
    </View>
  )
  return (
    <FlatList
      ListHeaderComponent={header}
      contentContainerStyle={listStyle}
      data={searchResults}
      keyExtractor={({communityId}) => communityId}
      keyboardShouldPersistTaps="handled"
      onScroll={({nativeEvent}) => onScrolled(nativeEvent.contentOffset.y > 0)}
      onScrollBeginDrag={Keyboard.dismiss}
      renderItem={renderGroup}
    />
  )
}

const styles = StyleSheet.create({
  field: {
    padding: StyleConstants.SPACING,
    paddingBottom: StyleConstants.SPACING / 2,
    paddingTop: 4,
  },
  panel: {flex: 1},
  results: {flex: 1},
})
