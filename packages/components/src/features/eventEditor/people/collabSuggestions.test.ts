import {suggestCollabs} from './collabSuggestions'

it('suggests each group once, where it is known best, and none that is in already', () => {
  const sections = suggestCollabs({
    connected: ['garden', 'choir', 'own'],
    previous: ['runners', 'chosen'],
    taken: ['own', 'chosen'],
    yours: ['own', 'runners', 'garden'],
  })
  expect(sections.map(({communityIds, id}) => [id, communityIds])).toEqual([
    ['Previous_Collabs', ['runners']],
    ['User_Groups', ['garden']],
    ['Discovery_Groups', ['choir']],
  ])
})
