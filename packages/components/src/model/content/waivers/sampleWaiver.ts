const paragraph =
  'Lorem ipsum dolor sit amet, consectetur adipiscing elit, sed do eiusmod tempor incididunt ut labore et dolore magna aliqua. Ut enim ad minim veniam, quis nostrud exercitation ullamco laboris.'

/** Used by Storybook. */
export const sampleWaiver = {
  body: Array.from({length: 5}, () => paragraph).join('\n\n'),
  title: 'Waiver',
  version: 1,
}
