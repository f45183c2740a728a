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
import {Note} from './Note'
import {readWholeNumber} from './readWholeNumber'

const PriorityAccessChoice = {RESTRICTED: 0, OPEN_WITH_DELAY: 1} as const

type PriorityAccess = EventForm['priorityAccess']

type EditEventPriorityAccessProps = {
  onChange: (priorityAccess: PriorityAccess) => void
  /** 0 for no repetition, else the number of weeks */
  recurrenceInterval: number
  value: PriorityAccess
}

/** Lets certain members register before everybody else, in the groups that were given this. */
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

  const usualDelay = communityProfile?.priorityAccess?.durationInDays ?? 0
  const {OPEN_WITH_DELAY, RESTRICTED} = PriorityAccessChoice
  const choice = isDelayChosen || durationInDays > 0 ? OPEN_WITH_DELAY : RESTRICTED
  /** Less than a day would be left of the time between two dates. */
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
          onChange({durationInDays: isOn ? usualDelay : durationInDays, enabled: isOn})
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
              setDays(usualDelay)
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
          {isShortened && <Note>{t('events:othersBeforeRepetition')}</Note>}
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({field: {gap: 8}})
