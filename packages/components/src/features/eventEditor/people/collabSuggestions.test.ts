import {suggestCollabs} from './collabSuggestions'

it('suggests each group once, in its first section, and excludes selected groups', () => {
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
