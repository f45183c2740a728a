import {act, render, screen} from '@testing-library/react-native'
import {type ReactNode, useState} from 'react'
import {RsvpStatus} from '@/model/events/eventRecords'
import type {RegistrationChoice} from '@/model/registration/registrationRules'
import {RegistrationFlowContext} from './RegistrationFlowContext'
import {RegistrationStep} from './RegistrationStep'
import {RsvpOptionsMenu} from './RsvpOptionsMenu'

jest.mock('./RegistrationNavContainer', () => ({
  RegistrationNavContainer: (props: {bottomElement: ReactNode; children: ReactNode}) => (
    <>
      {props.children}
      {props.bottomElement}
    </>
  ),
}))
jest.mock('./RsvpOptionsMenu', () => ({RsvpOptionsMenu: jest.fn(() => null)}))

const registrationTypes = [
  {goingStatus: RsvpStatus.GOING, guestSettings: {max: 3}, id: 'morning'},
  {goingStatus: RsvpStatus.GOING, id: 'evening'},
]

function Flow() {
  const [choice, setChoice] = useState<RegistrationChoice>({
    pendingGuests: {mia: {fullName: 'Mia'}, tim: {fullName: 'Tim'}},
    pendingMessage: '',
    pendingNewRegistrationTypeId: 'morning',
    pendingNewRsvpState: RsvpStatus.GOING,
  })
  const flow = {
    change: (change: Partial<RegistrationChoice>) => setChoice({...choice, ...change}),
    state: {attendance: {}, event: {}, registrationTypes, userId: 'ann', ...choice},
  }
  return (
    <RegistrationFlowContext value={flow as never}>
      <RegistrationStep screenName="registration" visible />
    </RegistrationFlowContext>
  )
}

it('warns users who change to a ticket that allows fewer guests than they have', async () => {
  await render(<Flow />)
  const choose = (id: string) =>
    act(() => jest.mocked(RsvpOptionsMenu).mock.lastCall?.[0].onSelect(RsvpStatus.GOING, id))
  await choose('evening')
  expect(screen.getByRole('alert')).toHaveTextContent(/2 will be removed/)
  await choose('morning')
  expect(screen.queryByRole('alert')).toBeNull()
})
