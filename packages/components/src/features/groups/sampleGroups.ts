import games from '@/assets/groupGames.jpg'
import garden from '@/assets/groupGarden.jpg'
import runners from '@/assets/groupRunners.jpg'

/** What groups may look like, for somebody who sees none yet. */
export const sampleGroups = [
  {name: 'groupDiscovery:sampleGroups.runners', picture: runners},
  {name: 'groupDiscovery:sampleGroups.games', picture: games},
  {name: 'groupDiscovery:sampleGroups.garden', picture: garden},
] as const
