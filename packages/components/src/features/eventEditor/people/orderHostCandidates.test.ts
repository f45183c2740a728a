import {orderHostCandidates} from './orderHostCandidates'

it('offers leaders and those with a title first, each by the name as it is written', () =>
  expect(
    orderHostCandidates({
      captain: {fullName: 'Zoe', title: 'Captain'},
      leader: {fullName: 'Yuki', isLead: true},
      small: {fullName: 'ann'},
      tall: {fullName: 'Ben'},
      unnamed: {},
    }),
  ).toEqual(['leader', 'captain', 'unnamed', 'tall', 'small']))
