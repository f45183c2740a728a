import {describePlace} from './describePlace'

it.each([
  ['Upper deck', 'Museo Tamayo, Reforma 51', 'Upper deck · Museo Tamayo, Reforma 51'],
  ['museo tamayo ', 'Museo Tamayo, Reforma 51', 'Museo Tamayo, Reforma 51'],
  ['Museo Tamayo', 'Museo Tamayo', 'Museo Tamayo'],
  ['Room 1', 'Room 12, Reforma 51', 'Room 1 · Room 12, Reforma 51'],
  ['', 'Museo Tamayo', 'Museo Tamayo'],
  ['Upper deck', '', 'Upper deck'],
])('describes the place "%s" at "%s" as "%s"', (location, label, expected) => {
  expect(describePlace({location, locationData: label ? {label} : null})).toBe(expected)
})
