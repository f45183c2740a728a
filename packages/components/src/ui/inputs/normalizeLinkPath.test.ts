import {normalizeLinkPath} from './normalizeLinkPath'

it.each([
  ['Café Club!', 'cafeclub'],
  ['my-group_2', 'my-group2'],
  ['ＨＡＭＡ７', 'hama7'],
  ['ISTANBUL İzmir 🎉', 'istanbulizmir'],
])('converts %s to %s', (typed, path) => expect(normalizeLinkPath(typed)).toBe(path))
