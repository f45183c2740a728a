import {Linking} from 'react-native'
import {composeTextMessage} from './textMessage.native'

it.each([
  ['(646) 555-0119', '6465550119'],
  ['0031 6 12345678', '0031612345678'],
  ['\u202a+44 (0)20 7946 0018\u202c', '+442079460018'],
  ['+39 06 698 12345', '+390669812345'],
  ['+81 090-1234-5678', '+819012345678'],
])('addresses a text message for %s to %s', async (written, dialled) => {
  const open = jest.spyOn(Linking, 'openURL').mockResolvedValue()
  await composeTextMessage(written, 'Join us')
  expect(open).toHaveBeenLastCalledWith(`sms:${dialled}&body=Join%20us`)
})
