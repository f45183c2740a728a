import Clock from 'lucide-react-native/icons/clock'
import {useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Addresses, PRIORITY_ACCESS_GROUP_IDS} from '@/config/settings'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useTranslation} from '@/translations/useTranslation'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {ZorviRadioButton} from '@/ui/choices/ZorviRadioButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import type {EventForm} from './eventForm'
import {Hint} from './Hint'
import {readWholeNumber} from './readWholeNumber'

const PriorityAccessChoice = {RESTRICTED: 0, OPEN_WITH_DELAY: 1} as const

type PriorityAccess = EventForm['priorityAccess']

type EditEventPriorityAccessProps = {
  onChange: (priorityAccess: PriorityAccess) => void
  /** In weeks; 0 if the event doesn't repeat. */
  recurrenceInterval: number
  value: PriorityAccess
}

/** Lets members with priority access register first. Only available to selected groups. */
export function EditEventPriorityAccess({
  onChange,
  recurrenceInterval,
  value,
}: EditEventPriorityAccessProps) {
  const {communityId, communityProfile} = useContext(CommunityContext)
  const {t} = useTranslation()
  const {durationInDays, enabled} = value
  const [isDelayChosen, setIsDelayChosen] = useState(false)
  if (!PRIORITY_ACCESS_GROUP_IDS.has(communityId)) return null

  const defaultDelay = communityProfile?.priorityAccess?.durationInDays ?? 0
  const {OPEN_WITH_DELAY, RESTRICTED} = PriorityAccessChoice
  const choice = isDelayChosen || durationInDays > 0 ? OPEN_WITH_DELAY : RESTRICTED
  /** The delay is cut so that registration opens at least a day before each repeated date. */
  const isShortened = recurrenceInterval > 0 && durationInDays >= 7 * recurrenceInterval - 1
  const setDays = (days: number) => onChange({durationInDays: days, enabled})
  return (
    <View style={styles.field}>
      <SwitchControl
        infoBubble={{
          body: t('priorities:priorityAccessDescription'),
          learnMoreUrl: `${Addresses.website}/whats-new/priority-access`,
          title: t('priorities:priorityAccess'),
        }}
        onValue={isOn =>
          onChange({durationInDays: isOn ? defaultDelay : durationInDays, enabled: isOn})
        }
        testID="EditEvent_PriorityAccess"
        title={t('priorities:priorityAccess')}
        value={enabled}
      />
      {enabled && (
        <View role="radiogroup" style={styles.field}>
          <ZorviRadioButton
            label={t('events:onlyPriorityMembers')}
            onPress={() => {
              setIsDelayChosen(false)
              setDays(0)
            }}
            selectedValue={choice}
            value={RESTRICTED}
          />
          <ZorviRadioButton
            label={t('events:othersAfterDelay')}
            onPress={() => {
              setIsDelayChosen(true)
              setDays(defaultDelay)
            }}
            selectedValue={choice}
            value={OPEN_WITH_DELAY}
          />
          {choice === OPEN_WITH_DELAY && (
            <NewZorviTextInput
              LeftIcon={Clock}
              inputMode="numeric"
              label={t('events:delayInDays')}
              maxLength={2}
              onChangeText={text => {
                setIsDelayChosen(true)
                setDays(readWholeNumber(text))
              }}
              testID="EditEvent_PriorityAccess_Days"
              value={durationInDays > 0 ? String(durationInDays) : ''}
            />
          )}
          {isShortened && <Hint>{t('events:othersBeforeRepetition')}</Hint>}
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({field: {gap: 8}})
