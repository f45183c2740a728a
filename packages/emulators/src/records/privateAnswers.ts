import type {FollowUp} from '../World.ts'

/** A group's leaders keep what somebody told them for as long as that person belongs to it, or asks to. */
export const followPrivateAnswers: FollowUp = ({database}, paths) => {
  for (const [area, groupId, userId] of paths) {
    const isEntry = area === 'communityMembers' || area === 'communityProspects'
    if (!isEntry || !groupId || !userId) continue
    const answers = `communityMemberPrivateInfo/${groupId}/${userId}`
    const isKnown = ['communityMembers', 'communityProspects'].some(
      list => database.read(`${list}/${groupId}/${userId}`) !== null,
    )
    if (!isKnown && database.read(answers) !== null) database.write({[answers]: null})
  }
}
