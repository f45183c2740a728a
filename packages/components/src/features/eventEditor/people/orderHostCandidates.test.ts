import {orderHostCandidates} from './orderHostCandidates'

it('lists leaders and members with a title first, then sorts by name, case-sensitively', () =>
  expect(
    orderHostCandidates({
      captain: {fullName: 'Zoe', title: 'Captain'},
      leader: {fullName: 'Yuki', isLead: true},
      small: {fullName: 'ann'},
      tall: {fullName: 'Ben'},
      unnamed: {},
    }),
  ).toEqual(['leader', 'captain', 'unnamed', 'tall', 'small']))
