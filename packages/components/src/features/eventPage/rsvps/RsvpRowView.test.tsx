import {render} from '@testing-library/react-native'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {ActiveEventContext, noActiveEvent} from '@/model/events/openEvent/ActiveEventContext'
import {RsvpPerson} from './RsvpRowView'

jest.mock('@/features/members/rows/MemberListItemCompact', () => ({
  MemberListItemCompact: jest.fn(() => null),
}))

const eventAttendance = {ann: {message: 'Vegetarian', note: 'I am allergic to nuts'}}
const section = {count: 1, descriptor: {id: 'general'}, userIds: ['ann']}

it.each([
  ['hosts the answer and the note', true, 'Vegetarian • I am allergic to nuts'],
  ['former hosts, whose device still has the note, only the answer', false, 'Vegetarian'],
])('shows %s', async (_, mayReadNotes, text) => {
  const event = {attendeeQuestions: 'What do you eat?'}
  await render(
    <ActiveEventContext value={[{...noActiveEvent, event, eventAttendance}, () => undefined]}>
      <RsvpPerson
        isEventAdmin={false}
        mayReadNotes={mayReadNotes}
        onPress={() => undefined}
        position={0}
        section={section}
        userId="ann"
      />
    </ActiveEventContext>,
  )
  expect(jest.mocked(MemberListItemCompact).mock.lastCall?.[0].subtext).toBe(text)
})
